#pragma once
#include <functional>
#include <vector>

#include "engine/objects/Routine.h"

namespace Engine {

// Does long work in steps, in order, and goes on in the next frame when this one has spent its time on it. On a stepped
// clock no time passes within a frame, so everything is done at once.
Task<> Spread(std::vector<std::function<void()>> steps, double secondsPerFrame = 0.004);

}  // namespace Engine
