/*
 * Turns the pointer by a quarter with a short tween, on request or once a second by itself.
 */
#include "events/framework/ClockIconAnimator.h"

#include <cmath>

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(ClockIconAnimator);

void ClockIconAnimator::TriggerChange() {
  // The remainder keeps the angle bounded: -90, -180, -270, then 0 again.
  _latestAngle = std::fmod(_latestAngle - 90, 360.0f);
  Engine::Tweens::RotateLocal(*pointer, {0, 0, _latestAngle}, 0.3f).SetEase(animationCurve);
}

void ClockIconAnimator::OnFrame() {
  if (!playWithoutTrigger) return;
  _playWithoutTriggerTimer -= Time::Delta();
  if (_playWithoutTriggerTimer >= 0) return;
  _playWithoutTriggerTimer = 1;
  TriggerChange();
}
