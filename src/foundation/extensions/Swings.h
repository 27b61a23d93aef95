#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Ready-made motions.
namespace Game::Common {
inline namespace Extensions {

// The angles that a pendulum reaches one after another until it hangs still.
std::vector<float> PendulumAngles(float startAngle, int totalSteps);

Engine::Sequence DoSimplePendulumSwing(Transform& t, Vec3 axis, float startAngle, int totalSteps, float totalDuration,
                                       const Action<>& onStepComplete = {});
Engine::Sequence DoLocalSimplePendulumSwing(Transform& t, Vec3 axis, float startAngle, int totalSteps,
                                            float totalDuration, const Action<>& onStepComplete = {});
Engine::Sequence DoSmoothLocalSimplePendulumSwing(Transform& t, Vec3 axis, float startAngle, bool swingLeft, int loops,
                                                  float totalDuration);
// Up and down; ends where it began.
Engine::Sequence DoYShakePosition(Transform& t, float duration, float strength, int vibrato);

}  // namespace Extensions
}  // namespace Game::Common
