#pragma once
#include "engine/objects/Object.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Swings the double-rewards tag on a play button now and then, and punches it when a reward lands on it.
class DoubleBoostMenuItemAnimator : public Component {
 public:
  Ref<Object> doubleBoostHandle;
  Engine::Ease idleAnimationEase;
  bool playWithoutTrigger = true;
  float idlePlayInterval = 5;

  void TriggerChange(float duration);
  void PunchScale();

  void OnFrame() override;

 private:
  float _playWithoutTriggerTimer = 0;
  Engine::Tween _rewardPunch;

  BOOST_DESCRIBE_CLASS(DoubleBoostMenuItemAnimator, (Component),
                       (doubleBoostHandle, idleAnimationEase, playWithoutTrigger, idlePlayInterval), (), ())
};
