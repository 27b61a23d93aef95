#pragma once
#include <vector>

#include "engine/data/RecordDescription.h"
#include "meta/rewards/MenuRewardControllerBase.h"
#include "meta/rewards/items/HudRewardAnimationUIItemBase.h"
#include "meta/rewards/items/RewardFeedback.h"

// Base of the controllers whose items fly to a counter of the currency bar. Each has a pool of its own.
class SubHudRewardControllerBase : public MenuRewardControllerBase {
 public:
  Ref<HudRewardAnimationUIItemBase> hudRewardAnimationUIItemTemplate;
  Ref<Object> poolParent;
  Ref<Engine::Label> amountText;     // optional
  Ref<Object> localTargetTransform;  // a child of poolParent, placed on the counter's icon for each flight
  int hudRewardItemPoolSize = 1;

  static constexpr Engine::Note Notes[] = {{"amountText", Engine::MayBeUnbound}};

  void OnCreated() override;

 protected:
  virtual ::EventRewardType EventRewardType() const = 0;
  virtual Object* TargetTransformRef() const = 0;  // the counter's icon
  void OnHide() override;

  HudRewardAnimationUIItemBase& TakeItem();
  void PunchTargetTransform();
  void ShowTextAnimation(int amount) { _amountLabel.CountAndRise(0, amount, 0.2f, 0.6f); }

 private:
  HudRewardAnimationUIItemBase& AddItemToPool();

  std::vector<Ref<HudRewardAnimationUIItemBase>> _hudRewardItemPool;
  std::optional<Vec3> _initialTargetScale;
  ScalePunch _targetPunch;
  RewardAmountLabel _amountLabel;

  BOOST_DESCRIBE_CLASS(SubHudRewardControllerBase, (MenuRewardControllerBase),
                       (hudRewardAnimationUIItemTemplate, poolParent, amountText, localTargetTransform,
                        hudRewardItemPoolSize),
                       (), ())
};
