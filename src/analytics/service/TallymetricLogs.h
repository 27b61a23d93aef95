#pragma once
#include <atomic>
#include <exception>
#include <string_view>

#include "sdk/core/util/SDKLog.h"

// The log of the analytics service, which has a level of its own. Any thread may write to it.
class TallymetricLogs {
 public:
  static inline std::atomic<SDKLog::Level> LogLevel = SDKLog::Level::Error;  // more verbose messages are dropped

  // `startTime` is how many seconds ago the game started. The lines count from there.
  static void Init(SDKLog::Level level, double startTime);
  // A build from a store logs only errors, unless the level is forced.
  static void SetLogLevel(SDKLog::Level level, bool force);

  static void Debug(std::string_view message, const char* tag);
  static void Info(std::string_view message, const char* tag);
  static void Warning(std::string_view message, const char* tag);
  static void Error(std::string_view message, const char* tag);
  static void Exception(const std::exception& exception, const char* tag);  // only the exception's own text
  static void Editor(std::string_view message, const char* tag);            // at every level
};
