#pragma once
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Routine.h"

namespace Engine {

// Returns the folder for persistent data, creating it if necessary. Only its owner can read it.
std::filesystem::path DataRoot();
void SetDataRoot(std::filesystem::path folder);
// Another number for each folder that is set, for those who keep the content of a file.
int DataRootNumber();

// Reads and writes text files, from any thread. Relative paths start at the data folder. A missing file gives nullopt;
// every other failure throws std::filesystem::filesystem_error with the file and the reason.
class Files {
 public:
  using Path = std::filesystem::path;
  using Lines = std::vector<std::string>;

  static std::optional<std::string> Read(const Path& path);  // without a byte-order mark
  static std::optional<Lines> ReadLines(const Path& path);
  // Replaces the file atomically: readers see the old or the new text, even after a crash.
  static void Write(const Path& path, std::string_view text);
  // A file created by Append starts with a byte-order mark. Concurrent appends never interleave.
  static void Append(const Path& path, std::string_view text);

  static Lines List(const Path& folder);  // sorted names of the files in the folder
  static bool Delete(const Path& path);   // returns false if the file did not exist
  static std::optional<std::uintmax_t> Size(const Path& path);

  // Asynchronous versions that do not block the main loop.
  static Task<std::optional<Lines>> ReadLinesAsync(Path path);
  static Task<> WriteAsync(Path path, std::string text);
};

}  // namespace Engine
