#pragma once
#include <optional>
#include <string>

#include "Plan.h"

namespace Levels {

constexpr int MostStrength = 9;
// What a mission for a colour asks for until the tuner has measured how many pieces suit the level.
constexpr int OpenColorGoal = 999;
constexpr std::string_view ComposedMark = "// Composed from seed ";

// The text of a level file, or nothing when this seed gives no board. The seed decides the picture; the strength, from
// 0 to MostStrength, decides only healths, counts and the number of colours.
std::optional<std::string> Compose(const LevelPlan& plan, int seed, int strength);

}  // namespace Levels
