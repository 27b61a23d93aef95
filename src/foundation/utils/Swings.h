#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Pendulum and shake tweens.
namespace Game::Common {
inline namespace Extensions {

// Returns the successive turning angles of a pendulum until it is at rest.
std::vector<float> PendulumAngles(float startAngle, int totalSteps);

Engine::Sequence DoSimplePendulumSwing(Transform& t, Vec3 axis, float startAngle, int totalSteps, float totalDuration,
                                       const Action<>& onStepComplete = {});
Engine::Sequence DoLocalSimplePendulumSwing(Transform& t, Vec3 axis, float startAngle, int totalSteps,
                                            float totalDuration, const Action<>& onStepComplete = {});
Engine::Sequence DoSmoothLocalSimplePendulumSwing(Transform& t, Vec3 axis, float startAngle, bool swingLeft, int loops,
                                                  float totalDuration);
// Shakes up and down, and ends where it began.
Engine::Sequence DoYShakePosition(Transform& t, float duration, float strength, int vibrato);

}  // namespace Extensions
}  // namespace Game::Common
