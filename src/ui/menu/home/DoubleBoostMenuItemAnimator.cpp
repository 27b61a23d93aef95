/*
 * Runs the tag's two movements, a swing that OnFrame repeats on a timer and a punch that other
 * code asks for, where a running punch holds back the swing.
 */
#include "ui/menu/home/DoubleBoostMenuItemAnimator.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(DoubleBoostMenuItemAnimator);

void DoubleBoostMenuItemAnimator::OnFrame() {
  if (!playWithoutTrigger) return;
  _playWithoutTriggerTimer -= Time::Delta();
  if (_playWithoutTriggerTimer >= 0) return;
  _playWithoutTriggerTimer = idlePlayInterval;
  TriggerChange(0.3f);
}

void DoubleBoostMenuItemAnimator::TriggerChange(float duration) {
  if (_rewardPunch.IsActive()) return;
  const auto turn = [&](float degrees, float steps) {
    return Engine::Tweens::RotateLocal(*doubleBoostHandle, {0, 0, degrees}, steps * duration)
        .SetEase(idleAnimationEase);
  };
  // The steps last 1, 2 and 1 durations, so the idle value of 0.3 gives 0.3 + 0.6 + 0.3 = 1.2
  // seconds.
  Engine::Tweens::NewSequence().Append(turn(18, 1)).Append(turn(3, 2)).Append(turn(9, 1));
}

void DoubleBoostMenuItemAnimator::PunchScale() {
  // A punch stopped halfway leaves an odd scale, so it is reset before the next one starts from
  // it.
  _rewardPunch.Kill();
  doubleBoostHandle->GetTransform().SetLocalScale(1);
  _rewardPunch = Engine::Tweens::PunchScale(*doubleBoostHandle, {0.1f, 0.1f, 0.1f}, 0.2f, 1, 0.5f);
}
