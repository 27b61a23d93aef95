#pragma once
#include "engine/base/Math.h"
#include "foundation/enums/GameTypes.h"

namespace Game::Common::Utils {

// The link direction for a drag of the finger. The straight directions are a little wider than the diagonal ones, or
// narrower with `isNegativeWeight`.
Enum::Direction GetDirectionFromVector(Engine::Vec2 directionVector, bool isNegativeWeight);

// Degrees, clockwise.
inline float ConvertDirectionToAngle(Engine::Vec2 targetDir) {
  return -std::atan2(targetDir.y, targetDir.x) * Engine::RadiansToDegrees;
}

}  // namespace Game::Common::Utils
