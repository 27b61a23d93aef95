#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// The whole text without a byte-order mark; none when there is no such file.
std::optional<std::string> ReadAssetFile(const std::filesystem::path& file);

// The files below root/folder as paths from `root` without their ending, in order.
std::vector<std::string> ListAssets(const std::filesystem::path& root, std::string_view folder,
                                    std::string_view ending);

}  // namespace Engine
