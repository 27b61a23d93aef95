#pragma once
#include <filesystem>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

// Reads and writes the files of the event cache, one at a time. Failures are logged.
struct IOUtils {
  // Held during every access. Whoever holds it must not lock the cache.
  static inline std::mutex ReadWriteLocker;

  static void AppendStringToFile(const std::filesystem::path& path, std::string_view text);
  static std::optional<std::string> ReadAllFromFile(const std::filesystem::path& path);
  static bool ReplaceFile(const std::filesystem::path& path, const std::filesystem::path& by);
};
