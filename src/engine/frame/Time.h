#pragma once
#include <chrono>
#include <cstdint>

namespace Engine {

// Date and time of day, as the device shows them.
using DateTime = std::chrono::sys_time<std::chrono::microseconds>;

// The clocks of the running loop.
class Time {
 public:
  static std::int64_t Frame();
  static float Delta();          // scaled length of this frame
  static float UnscaledDelta();
  static double Now();           // scaled seconds since the start
  static double UnscaledNow();

  static float Scale();
  static void SetScale(float scale);  // counts from the next frame

  // Seconds that go on during a pause; readable on every thread.
  static double Real();
  static DateTime Utc();
  static std::chrono::seconds LocalOffset();
  static DateTime Local() { return Utc() + LocalOffset(); }

  // Replaces the device's clocks: they then stand still except for the frames that are stepped.
  static void UseSteppedClock(DateTime utc, std::chrono::seconds localOffset = std::chrono::seconds(0));
  static void UseDeviceClock();
  static bool IsStepped();

 private:
  friend class Loop;
  static void Reset();
  static void BeginFrame(float seconds);
};

}  // namespace Engine
