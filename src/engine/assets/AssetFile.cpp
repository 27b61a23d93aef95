/*
 * Reads whole asset files and lists the assets below a folder. A missing file gives nullopt and a
 * missing folder an empty list.
 */
#include "engine/assets/AssetFile.h"

#include <algorithm>
#include <fstream>

namespace Engine {

std::optional<std::string> ReadAssetFile(const std::filesystem::path& file) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(file, error)) return {};
  std::ifstream stream(file, std::ios::binary);
  if (!stream) return {};
  const std::uintmax_t size = std::filesystem::file_size(file, error);
  if (error) return {};
  std::string text(static_cast<std::size_t>(size), '\0');
  stream.read(text.data(), static_cast<std::streamsize>(text.size()));
  // Keeps just the bytes that were really read, in case the file became shorter after its size was
  // taken.
  text.resize(static_cast<std::size_t>(stream.gcount()));
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
  return text;
}

std::vector<std::string> ListAssets(const std::filesystem::path& root, std::string_view folder,
                                    std::string_view ending) {
  std::vector<std::string> paths;
  std::error_code error;
  // If the folder can't be opened, the iterator equals the end and the loop is skipped.
  for (std::filesystem::recursive_directory_iterator at(root / folder, error), end; at != end; at.increment(error)) {
    if (error) break;
    if (!at->is_regular_file() || at->path().extension() != ending) continue;
    // With the root "assets", the file "assets/ui/popup.json" becomes "ui/popup", with forward
    // slashes on each platform.
    paths.push_back(at->path().lexically_relative(root).replace_extension().generic_string());
  }
  // The order of a directory iteration is unspecified.
  std::sort(paths.begin(), paths.end());
  return paths;
}

}  // namespace Engine
