/*
 * Compares the real time used with the budget before each step, so a step that overruns it is not
 * interrupted.
 */
#include "engine/objects/Spread.h"

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"

namespace Engine {

Task<> Spread(std::vector<std::function<void()>> steps, double secondsPerFrame) {
  double started = Time::Real();
  for (auto& step : steps) {
    if (Time::Real() - started >= secondsPerFrame) {
      co_await NextFrame();
      started = Time::Real();
    }
    Guarded(step);
  }
}

}  // namespace Engine
