/*
 * Writes the lines of the analytics service to the engine's log, each with its severity, the
 * seconds since the game started and a tag. The named methods differ in the level they hand to
 * WriteLine, which does the filtering. The level and the start time are atomic, because threads
 * may log while another one sets them.
 */
#include "analytics/service/TallymetricLogs.h"

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "sdk/core/util/DeviceUtils.h"

namespace {

std::atomic<Engine::DateTime> logStartTime = Engine::DateTime();

// `level` decides whether the line is written, and `as` how the engine ranks it. Debug and Info
// lines differ in the first and share the second.
void WriteLine(SDKLog::Level level, Engine::LogLevel as, const char* word, std::string_view message, const char* tag) {
  if (TallymetricLogs::LogLevel.load() < level) return;
  const std::chrono::duration<double> seconds = Engine::Time::Utc() - logStartTime.load();
  Engine::Log::Write(
      as, Engine::Format("[{0}-{1}] [Fr:{2}] {3} | {4}", "Tallymetric", word, seconds.count(), message, tag));
}

}  // namespace

void TallymetricLogs::Init(SDKLog::Level level, double startTime) {
  // With a `startTime` of 2.5 the start lies 2.5 seconds back, so a line written a second later
  // shows 3.5.
  logStartTime = Engine::Time::Utc() -
                 std::chrono::duration_cast<Engine::DateTime::duration>(std::chrono::duration<double>(startTime));
  SetLogLevel(level, false);
}

void TallymetricLogs::SetLogLevel(SDKLog::Level level, bool force) {
  // In a live build this also turns a request for None into Error.
  LogLevel = !force && DeviceUtils::IsAppLive() ? SDKLog::Level::Error : level;
}

void TallymetricLogs::Debug(std::string_view message, const char* tag) {
  WriteLine(SDKLog::Level::Debug, Engine::LogLevel::Info, "DEBUG", message, tag);
}
void TallymetricLogs::Info(std::string_view message, const char* tag) {
  WriteLine(SDKLog::Level::Info, Engine::LogLevel::Info, "INFO", message, tag);
}
void TallymetricLogs::Warning(std::string_view message, const char* tag) {
  WriteLine(SDKLog::Level::Warning, Engine::LogLevel::Warning, "WARNING", message, tag);
}
void TallymetricLogs::Error(std::string_view message, const char* tag) {
  WriteLine(SDKLog::Level::Error, Engine::LogLevel::Error, "ERROR", message, tag);
}
void TallymetricLogs::Exception(const std::exception& exception, const char*) {
  // Goes past WriteLine, so the line has no time and no tag.
  if (LogLevel.load() >= SDKLog::Level::Error) Engine::Log::Write(Engine::LogLevel::Error, exception.what());
}
void TallymetricLogs::Editor(std::string_view message, const char* tag) {
  WriteLine(SDKLog::Level::None, Engine::LogLevel::Info, "EDITOR", message, tag);
}
