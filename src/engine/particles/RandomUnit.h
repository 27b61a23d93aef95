#pragma once
#include "engine/base/Random.h"

namespace Engine {

// A number from 0 to 1 out of the generator for visual effects, which leaves the rules' generator untouched.
inline float RandomUnit() { return static_cast<float>(LooksRandom().Unit()); }

}  // namespace Engine
