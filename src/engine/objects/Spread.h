#pragma once
#include <functional>
#include <vector>

#include "engine/objects/Routine.h"

namespace Engine {

// Runs the steps in order, spread over frames with a time budget per frame. On a stepped clock no time passes within a
// frame, so all steps run at once.
Task<> Spread(std::vector<std::function<void()>> steps, double secondsPerFrame = 0.004);

}  // namespace Engine
