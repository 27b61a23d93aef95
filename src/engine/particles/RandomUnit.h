#pragma once
#include "engine/base/Random.h"

namespace Engine {

// Returns a number from 0 to 1 from the random generator for visual effects, so that gameplay randomness is unaffected.
inline float RandomUnit() { return static_cast<float>(VisualRandom().Unit()); }

}  // namespace Engine
