/*
 * Builds sequences that swing or shake a transform. The two simple pendulums set the start angle
 * at once, then share Swing, which turns the list from PendulumAngles into equally long steps.
 * They differ in whether they turn in world or local space. The smooth pendulum and the shake
 * build their own sequences and end at zero rotation and at the starting position.
 */
#include "foundation/utils/Swings.h"

#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"

namespace Game::Common::inline Extensions {

namespace Tweens = Engine::Tweens;
using Engine::Ease;
using Engine::Sequence;
using Engine::Tween;

std::vector<float> PendulumAngles(float startAngle, int totalSteps) {
  std::vector<float> angles;
  for (int i = 0; i + 1 < totalSteps; ++i) {
    // The swing shrinks as fewer steps remain. A start angle of 30 with 4 steps gives 20, -15 and
    // 0, and the 0 added below makes four.
    const float angle = startAngle - startAngle / static_cast<float>(totalSteps - 1 - i);
    angles.push_back(i % 2 == 0 ? angle : -angle);
  }
  // Added even when totalSteps is 1 or less, so the list is never empty and Swing can divide by
  // its size.
  angles.push_back(0);
  return angles;
}

namespace {
template <class Rotate>
Sequence Swing(Vec3 axis, float startAngle, int totalSteps, float totalDuration, const Action<>& onStepComplete,
               Rotate rotate) {
  const Sequence sequence = Tweens::NewSequence();
  const std::vector<float> angles = PendulumAngles(startAngle, totalSteps);
  for (const float angle : angles) {
    // Four angles in 2 seconds take 0.5 seconds each.
    const Tween step = rotate(axis * angle, totalDuration / static_cast<float>(angles.size())).SetEase(Ease::Linear);
    sequence.Append(onStepComplete ? step.OnComplete(onStepComplete) : step);
  }
  return sequence;
}
}  // namespace

Sequence DoSimplePendulumSwing(Transform& t, Vec3 axis, float startAngle, int totalSteps, float totalDuration,
                               const Action<>& onStepComplete) {
  // Takes effect during this call, not when the sequence plays. The first step then starts from
  // this angle.
  t.SetEuler(axis * startAngle);
  return Swing(axis, startAngle, totalSteps, totalDuration, onStepComplete,
               [&t](Vec3 to, float seconds) { return Tweens::Rotate(t, to, seconds); });
}

Sequence DoLocalSimplePendulumSwing(Transform& t, Vec3 axis, float startAngle, int totalSteps, float totalDuration,
                                    const Action<>& onStepComplete) {
  t.SetLocalEuler(axis * startAngle);
  return Swing(axis, startAngle, totalSteps, totalDuration, onStepComplete,
               [&t](Vec3 to, float seconds) { return Tweens::RotateLocal(t, to, seconds); });
}

Sequence DoSmoothLocalSimplePendulumSwing(Transform& t, Vec3 axis, float startAngle, bool swingLeft, int loops,
                                          float totalDuration) {
  const Sequence sequence = Tweens::NewSequence();
  sequence.Append(Tweens::RotateLocal(t, {0, 0, swingLeft ? -20.0f : 20.0f}, totalDuration));
  // totalDuration is the time of a single turn, not of the whole sequence. The first turn and the
  // closing pause take as long again.
  sequence.Append(Tweens::RotateLocal(t, axis * (swingLeft ? startAngle : -startAngle), totalDuration)
                      .SetEase(Ease::InOutSine)
                      .SetLoops(loops, Engine::LoopType::Yoyo));
  // Turns back to zero from whichever side the last loop ended on.
  sequence.Append(Tweens::RotateLocal(t, {}, 0.25f).SetEase(Ease::InOutSine));
  return sequence.AppendInterval(totalDuration);
}

Sequence DoYShakePosition(Transform& t, float duration, float strength, int vibrato) {
  // A vibrato of 0 or less still makes one move and avoids a division by zero.
  const int count = std::max(1, vibrato);
  const float step = duration / static_cast<float>(count);
  // Read once when the sequence is built. Offsets are added to this position, so they do not pile
  // up from move to move.
  const Vec3 start = t.LocalPosition();
  const Sequence sequence = Tweens::NewSequence();
  for (int i = 0; i < count; ++i) {
    const float offset = Engine::VisualRandom().Range(-strength, strength);
    sequence.Append(Tweens::MoveLocal(t, start + Vec3(0, offset, 0), step));
  }
  // The return is an extra step: a duration of 1 with vibrato 4 gives five moves of 0.25, so 1.25
  // seconds in total.
  return sequence.Append(Tweens::MoveLocal(t, start, step));
}

}  // namespace Game::Common::inline Extensions
