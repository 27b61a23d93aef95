#pragma once
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Routine.h"

namespace Engine {

// The folder for all that outlives a run, readable by its owner only; made when it is asked for.
std::filesystem::path DataRoot();
void SetDataRoot(std::filesystem::path folder);

// Texts in the data folder, from any thread. Paths count from there; an absolute one is taken as it is. A missing file
// gives none; every other failure throws std::filesystem::filesystem_error, which names the file and the reason.
class Files {
 public:
  using Path = std::filesystem::path;
  using Lines = std::vector<std::string>;

  static std::optional<std::string> Read(const Path& path);  // without a byte-order mark
  static std::optional<Lines> ReadLines(const Path& path);
  // A reader, or a run after a crash, finds the old text or the new one, never a part.
  static void Write(const Path& path, std::string_view text);
  // A file that begins this way begins with a byte-order mark. Appends never mix.
  static void Append(const Path& path, std::string_view text);

  static Lines List(const Path& folder);  // names of the files in it, sorted
  static bool Delete(const Path& path);   // false when there was none
  static std::optional<std::uintmax_t> Size(const Path& path);

  // The same for the main loop, which goes on meanwhile.
  static Task<std::optional<std::string>> ReadAsync(Path path);
  static Task<std::optional<Lines>> ReadLinesAsync(Path path);
  static Task<> WriteAsync(Path path, std::string text);
  static Task<> AppendAsync(Path path, std::string text);
};

}  // namespace Engine
