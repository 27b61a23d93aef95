/*
 * Implements the segment intersection and the random helpers on top of the engine's random
 * generator. The ranged Gaussian builds on the unbounded one, and Sign builds on Bool.
 */
#include "foundation/utils/CorvelHelpers.h"

#include "engine/base/Random.h"

namespace Brivanta::Utility::GenericUtilities::CorvelHelpers {

bool Physics::LineLineIntersection(Engine::Vec3 a1, Engine::Vec3 a2, Engine::Vec3 b1, Engine::Vec3 b2,
                                   Engine::Vec3& hitPosition) {
  const auto fromAbove = [](Engine::Vec3 v) { return Engine::Vec2(v.x, v.z); };
  hitPosition = {};
  const Engine::Vec2 a = fromAbove(a2 - a1), b = fromAbove(b2 - b1), between = fromAbove(b1 - a1);
  const float denominator = Cross(a, b);
  if (denominator == 0) return false;
  // Fractions along each segment. For a from (0, 0) to (4, 0) and b from (1, -1) to (1, 1), onA is
  // 2 / 8 = 0.25, so the hit is at x = 1. Its height comes from a alone.
  const float onA = Cross(between, b) / denominator, onB = Cross(between, a) / denominator;
  if (onA < 0 || onA > 1 || onB < 0 || onB > 1) return false;
  hitPosition = a1 + (a2 - a1) * onA;
  return true;
}

Engine::Vec2 Random::OnUnitCircle() {
  const float angle = Engine::Random().Range(0.0f, 2 * Engine::Pi);
  return {std::cos(angle), std::sin(angle)};
}

int Random::Sign() { return Bool() ? 1 : -1; }

bool Random::Bool() { return Engine::Random().Range(0, 2) == 1; }

float Random::GetGaussianDistributedRandom(float mean, float sigma) {
  while (true) {
    const float u = 2 * Engine::Random().Range(0.0f, 1.0f) - 1;
    const float v = 2 * Engine::Random().Range(0.0f, 1.0f) - 1;
    const float s = u * u + v * v;
    // Points outside the unit circle are drawn again; zero would break the logarithm and the
    // division.
    if (s > 0 && s < 1) return u * std::sqrt(-2 * std::log(s) / s) * sigma + mean;
  }
}

float Random::GetGaussianDistributedRange(float min, float max) {
  // For 0 to 7 the mean is 3.5 and sigma 1.
  return std::clamp(GetGaussianDistributedRandom((min + max) / 2, (max - min) / 7), min, max);
}

}  // namespace Brivanta::Utility::GenericUtilities::CorvelHelpers
