/*
 * Gives clock readings and date sums, and keeps the last leave in a saved static field, which
 * NoteLeaving fills in UTC and GetGameLastLeaveTime shifts to local time on reading.
 */
#include "sdk/core/util/TimeManager.h"

#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

namespace {

struct TimeManagerSave {
  static inline Engine::DateTime GameLastLeaveTime = TimeManager::UnsetDateTime;  // UTC
  BOOST_DESCRIBE_CLASS(TimeManagerSave, (), (GameLastLeaveTime), (), ())
};
const SaveDefinitionClass<TimeManagerSave> saved;

}  // namespace

std::int64_t TimeManager::GetUtcNowUnixSeconds() {
  return std::chrono::floor<std::chrono::seconds>(GetUtcTime()).time_since_epoch().count();
}

bool TimeManager::IsRecent(Engine::DateTime time, std::chrono::seconds span) {
  // A time equal to now is recent, one exactly `span` old is not.
  return time <= GetSystemTime() && GetSystemTime() - time < span;
}

Engine::DateTime TimeManager::ChangeTime(Engine::DateTime date, int hours, int minutes, int seconds) {
  // Cuts to midnight first, so 24 hours or more run into the next day.
  return std::chrono::floor<std::chrono::days>(date) + std::chrono::hours(hours) + std::chrono::minutes(minutes) +
         std::chrono::seconds(seconds);
}

Engine::DateTime TimeManager::GetGameLastLeaveTime() {
  const Engine::DateTime utc = TimeManagerSave::GameLastLeaveTime;
  // The marker passes without the offset, so that callers can still compare it with UnsetDateTime.
  return utc == UnsetDateTime ? utc : utc + Engine::Time::LocalOffset();
}

void TimeManager::NoteLeaving() {
  TimeManagerSave::GameLastLeaveTime = GetUtcTime();
  SaveManager::SaveClassAtFrameEnd<TimeManagerSave>();
}
