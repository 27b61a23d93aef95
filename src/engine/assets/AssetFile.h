#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Returns the file's text without a byte-order mark, or nullopt if there is no such file.
std::optional<std::string> ReadAssetFile(const std::filesystem::path& file);

// Returns the sorted paths of the files below root/folder, relative to `root` and without their extension.
std::vector<std::string> ListAssets(const std::filesystem::path& root, std::string_view folder,
                                    std::string_view ending);

}  // namespace Engine
