#pragma once
#include "engine/particles/ParticleGraphic.h"
#include "meta/rewards/items/HudRewardAnimationUIItemBase.h"
#include "ui/hud/collectibles/CollectibleHudItemData.h"

// A coin that flies to the gold counter. Its template is "rewards/GoldItem".
class GoldHudRewardAnimationUIItem : public HudRewardAnimationUIItemBase {
 public:
  Ref<Engine::Image> iconImage;
  Ref<Engine::ParticleGraphic> trailParticle;
  Ref<Object> spinnerGo;
  GoldCollectibleHudItemData hudItemData;  // Its two speeds are read as durations here.
  float duration = 0;                      // of GoToTarget
  float initialEndScale = 1, startScale = 1, endScale = 1, endScaleDuration = 0;
  Engine::Ease endScaleEase;

  void Initialize(::EventRewardType rewardType, int amount, bool isTimed) override;
  Engine::Sequence Play(Vec3 startLocalPosition, const Object& target, float delay) override;
  // Flies straight to a world position. With `shouldSpin` a spinning coin flies in place of the reward's picture.
  Engine::Sequence GoToTarget(const Object& target, float delay, float finalScale, bool shouldSpin);
  void FireReachedTargetEvent() override;
  void ResetItem() override;
  void ResetItemCompleted() override;
  void StopTrail();

 private:
  void ShowCoin(bool isShown);

  BOOST_DESCRIBE_CLASS(GoldHudRewardAnimationUIItem, (HudRewardAnimationUIItemBase),
                       (iconImage, trailParticle, spinnerGo, hudItemData, duration, initialEndScale, startScale,
                        endScale, endScaleDuration, endScaleEase),
                       (), ())
};
