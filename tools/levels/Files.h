/*
 * Turns level numbers and relative paths into places in the source tree, and reads or writes whole
 * text files there. Failures throw with the path, so callers never mistake a missing file for an
 * empty one.
 */
#pragma once
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <string>

namespace Levels {

inline std::filesystem::path SourcePath(const std::string& path) {
  return std::filesystem::path(KNOTWELL_SOURCE) / path;
}
inline std::string IdOf(int number) { return "DL" + std::to_string(number); }
inline std::filesystem::path PathOf(int number) { return SourcePath("assets/LevelInfos/" + IdOf(number) + ".json"); }

inline std::string ReadText(const std::filesystem::path& path) {
  std::ifstream file(path);
  if (!file) throw std::runtime_error("Cannot read " + path.string());
  std::ostringstream text;
  text << file.rdbuf();
  return text.str();
}

inline void WriteText(const std::filesystem::path& path, const std::string& text, std::ios::openmode mode = {}) {
  std::filesystem::create_directories(path.parent_path());
  // The flush comes before the test, so that a failed write is noticed here and not lost when the
  // stream closes.
  if (!(std::ofstream(path, mode) << text << std::flush)) throw std::runtime_error("Cannot write " + path.string());
}

}  // namespace Levels
