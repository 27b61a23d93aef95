#pragma once
#include "engine/particles/ParticleGraphic.h"
#include "meta/rewards/items/HudRewardAnimationUIItemBase.h"

// The star of a won level, which turns while it flies to the star counter.
class StarHudRewardAnimationUIItem : public CurvedHudRewardAnimationUIItem {
 public:
  float startAdditionalMoveScale = 0;
  Engine::Ease rotateEase;
  float rotateAngleInDegrees = 216;

  void Initialize(::EventRewardType rewardType, int amount, bool isTimed) override;
  // The star starts as wide as `box`, which is in world units.
  void Initialize(::EventRewardType rewardType, int amount, bool isTimed, Rect box);
  Engine::Sequence Play(Vec3 startLocalPosition, const Object& target, float delay) override;
  void FireReachedTargetEvent() override;
  void ResetItemCompleted() override;

 private:
  float _additionalScale = 1;
  Ref<Engine::ParticleGraphic> _cachedTrailParticle;

  BOOST_DESCRIBE_CLASS(StarHudRewardAnimationUIItem, (CurvedHudRewardAnimationUIItem),
                       (startAdditionalMoveScale, rotateEase, rotateAngleInDegrees), (), ())
};
