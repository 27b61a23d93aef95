#pragma once
#include "engine/base/Guard.h"
#include "engine/objects/Routine.h"

namespace Engine {

// Calls `step` once per second, the first time after `delay` seconds or, with 0, at once. If it throws, the error is
// logged and the next call still comes.
inline Task<> EverySecond(std::function<void()> step, double delay = 1) {
  if (delay > 0) co_await Seconds(delay);
  for (;; co_await Seconds(1)) Guarded(step);
}

}  // namespace Engine
