#pragma once
#include "engine/frame/Time.h"

// The wall clock for everything that depends on the date.
class TimeManager {
 public:
  static constexpr Engine::DateTime UnsetDateTime =  // stands for a date that was never set
      std::chrono::sys_days(std::chrono::year(1992) / 3 / 9) + std::chrono::hours(1);

  static Engine::DateTime GetSystemTime() { return Engine::Time::Local(); }
  static Engine::DateTime GetUtcTime() { return Engine::Time::Utc(); }
  static std::int64_t GetUtcNowUnixSeconds();
  // Whether less than `span` has passed since a system time. If that lies in the future, the clock was set back.
  static bool IsRecent(Engine::DateTime time, std::chrono::seconds span);
  // The same date at another time of day.
  static Engine::DateTime ChangeTime(Engine::DateTime date, int hours, int minutes, int seconds);

  // When the player last left the game, in local time; unset before the first time.
  static Engine::DateTime GetGameLastLeaveTime();
  static void NoteLeaving();
};
