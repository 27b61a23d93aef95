#pragma once
#include <filesystem>

// Replaces a folder by a copy of the data folder as a crash would leave it now, or the other way round. The saves'
// backup files and files that are not finished yet are left out, because a thread may be renewing them.
inline void CopyData(const std::filesystem::path& from, const std::filesystem::path& to) {
  std::filesystem::remove_all(to);
  for (const auto& entry : std::filesystem::recursive_directory_iterator(from)) {
    const std::string name = entry.path().filename().string();
    const bool mayChange = name.find(".db.cop") != std::string::npos || name.ends_with(".unfinished");
    if (mayChange || !entry.is_regular_file()) continue;
    const std::filesystem::path target = to / entry.path().lexically_relative(from);
    std::filesystem::create_directories(target.parent_path());
    std::filesystem::copy_file(entry.path(), target);
  }
}
