#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Format.h"

namespace Engine {

enum class LogLevel { Info, Warning, Error };

// Writes log messages unchanged to the console, to a file if one is set, and to every listener. Thread-safe.
class Log {
 public:
  using Listener = std::function<void(LogLevel, const std::string&)>;

  static void Write(LogLevel level, std::string_view text);

  template <class... Args>
  static void Info(std::string_view pattern, const Args&... args) {
    Write(LogLevel::Info, Format(pattern, args...));
  }
  template <class... Args>
  static void Warning(std::string_view pattern, const Args&... args) {
    Write(LogLevel::Warning, Format(pattern, args...));
  }
  template <class... Args>
  static void Error(std::string_view pattern, const Args&... args) {
    Write(LogLevel::Error, Format(pattern, args...));
  }

  static int AddListener(Listener listener);
  static void RemoveListener(int id);
  static void SetFile(const std::string& path);
  static void SetConsole(bool on, LogLevel least = LogLevel::Info);  // prints only messages of at least this level
};

}  // namespace Engine
