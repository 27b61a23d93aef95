/*
 * Formats the SDK's log lines and hands them to the engine's log. The public methods differ only
 * in level and word; Write does the filtering and adds the time of day.
 */
#include "sdk/core/util/SDKLog.h"

#include "engine/base/Log.h"
#include "sdk/core/util/TimeManager.h"

namespace {

void Write(SDKLog::Level level, Engine::LogLevel as, const char* word, std::string_view message, const char* tag) {
  // Higher levels are more verbose: the default Info (4) lets Error (1) and Warning (2) through
  // and drops Debug (8), while None (0) drops all four.
  if (SDKLog::LogLevel < level) return;
  const std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(
      TimeManager::GetSystemTime() - std::chrono::floor<std::chrono::days>(TimeManager::GetSystemTime())));
  char clock[16];
  std::snprintf(clock, sizeof(clock), "%02d:%02d:%02d", static_cast<int>(time.hours().count()),
                static_cast<int>(time.minutes().count()), static_cast<int>(time.seconds().count()));
  Engine::Log::Write(as, Engine::Format("[{0}-{1}] [Fr:{2}] {3} | {4}", "Brivanta", word, clock, message, tag));
}

}  // namespace

void SDKLog::Error(std::string_view message, const char* tag) {
  Write(Level::Error, Engine::LogLevel::Error, "ERROR", message, tag);
}
void SDKLog::Warning(std::string_view message, const char* tag) {
  Write(Level::Warning, Engine::LogLevel::Warning, "WARNING", message, tag);
}
void SDKLog::Info(std::string_view message, const char* tag) {
  Write(Level::Info, Engine::LogLevel::Info, "INFO", message, tag);
}
void SDKLog::Debug(std::string_view message, const char* tag) {
  // The engine receives this as Info too, so only the word "DEBUG" tells the two apart.
  Write(Level::Debug, Engine::LogLevel::Info, "DEBUG", message, tag);
}
