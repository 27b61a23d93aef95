/*
 * Keeps two sets of clocks. The frame clocks move only in BeginFrame. The date and real time come
 * from the system, or, in stepped mode, from counters that BeginFrame and SkipSteppedClock
 * advance. The counters are atomic because other threads may read them, while the frame clocks are
 * plain values for the thread that steps the loop.
 */
#include "engine/frame/Time.h"

#include <atomic>
#include <ctime>

#include "engine/frame/SteppedClock.h"

namespace Engine {

namespace {
struct Clocks {
  std::int64_t Frame = 0;
  float Delta = 0, UnscaledDelta = 0, Scale = 1;
  double Now = 0, UnscaledNow = 0;
};
Clocks clocks;

using Microseconds = std::chrono::microseconds;
std::atomic<bool> stepped = false;
std::atomic<std::int64_t> steppedUtc = 0;   // microseconds
std::atomic<std::int64_t> steppedReal = 0;  // microseconds
std::atomic<std::int64_t> steppedOffset = 0;
}  // namespace

std::int64_t Time::Frame() { return clocks.Frame; }
float Time::Delta() { return clocks.Delta; }
float Time::UnscaledDelta() { return clocks.UnscaledDelta; }
double Time::Now() { return clocks.Now; }
double Time::UnscaledNow() { return clocks.UnscaledNow; }
float Time::Scale() { return clocks.Scale; }
// Negative values and NaN become 0, which stops the scaled clock.
void Time::SetScale(float scale) { clocks.Scale = scale > 0 ? scale : 0; }

void Time::Reset() { clocks = {}; }

void Time::BeginFrame(float seconds) {
  ++clocks.Frame;
  clocks.UnscaledDelta = seconds;
  // With a scale of 0.5, a frame of 0.02 s moves Now by 0.01 and UnscaledNow by 0.02. The stepped
  // clocks below take the unscaled length.
  clocks.Delta = seconds * clocks.Scale;
  clocks.UnscaledNow += clocks.UnscaledDelta;
  clocks.Now += clocks.Delta;
  if (stepped) SkipSteppedClock(seconds);
}

void SkipSteppedClock(double seconds) {
  // Rounds to the nearest microsecond: 1/60 s becomes 16667.
  const auto step = static_cast<std::int64_t>(seconds * 1e6 + 0.5);
  steppedUtc += step;
  steppedReal += step;
}

double Time::Real() {
  if (stepped) return static_cast<double>(steppedReal) * 1e-6;
  const auto now = std::chrono::steady_clock::now().time_since_epoch();
  return std::chrono::duration<double>(now).count();
}

DateTime Time::Utc() {
  if (stepped) return DateTime(Microseconds(steppedUtc));
  return std::chrono::time_point_cast<Microseconds>(std::chrono::system_clock::now());
}

std::chrono::seconds Time::LocalOffset() {
  if (stepped) return std::chrono::seconds(steppedOffset);
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return std::chrono::seconds(local.tm_gmtoff);
}

void Time::UseSteppedClock(DateTime utc, std::chrono::seconds localOffset) {
  steppedUtc = utc.time_since_epoch().count();
  steppedOffset = localOffset.count();
  // Set last, so that a thread that sees it also finds the new date and offset. `steppedReal` is
  // not reset: it goes on from its last value.
  stepped = true;
}

void Time::UseDeviceClock() { stepped = false; }

bool Time::IsStepped() { return stepped; }

}  // namespace Engine
