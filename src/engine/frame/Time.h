#pragma once
#include <chrono>
#include <cstdint>

namespace Engine {

// A date and time of day.
using DateTime = std::chrono::sys_time<std::chrono::microseconds>;

// The clocks of the running loop.
class Time {
 public:
  static std::int64_t Frame();
  static float Delta();  // scaled duration of this frame, in seconds
  static float UnscaledDelta();
  static double Now();  // scaled seconds since the start
  static double UnscaledNow();

  static float Scale();
  static void SetScale(float scale);  // takes effect in the next frame

  // Real time in seconds, which keeps running during a pause. Any thread may read it.
  static double Real();
  static DateTime Utc();
  static std::chrono::seconds LocalOffset();
  static DateTime Local() { return Utc() + LocalOffset(); }

  // Replaces the system clocks with simulated ones that advance only when a frame is stepped.
  static void UseSteppedClock(DateTime utc, std::chrono::seconds localOffset = std::chrono::seconds(0));
  static void UseDeviceClock();
  static bool IsStepped();

 private:
  friend class Loop;
  static void Reset();
  static void BeginFrame(float seconds);
};

}  // namespace Engine
