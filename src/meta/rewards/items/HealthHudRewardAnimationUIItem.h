#pragma once
#include "meta/rewards/items/HudRewardAnimationUIItemBase.h"

// A heart that pops up and flies to the lives counter.
class HealthHudRewardAnimationUIItem : public CurvedHudRewardAnimationUIItem {
 public:
  float startMoveScale = 1;

  Engine::Sequence Play(Vec3 startLocalPosition, const Object& target, float delay) override;

  BOOST_DESCRIBE_CLASS(HealthHudRewardAnimationUIItem, (CurvedHudRewardAnimationUIItem), (startMoveScale), (), ())
};
