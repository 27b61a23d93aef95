#pragma once
#include "meta/rewards/MenuRewardControllerBase.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"
#include "meta/rewards/items/MenuParticleManager.h"
#include "meta/rewards/items/RewardFeedback.h"

// Base of the controllers whose items back away from a part of the home page and then fly into it.
class EarnControllerBase : public MenuRewardControllerBase {
 public:
  Ref<Object> itemsParent, particlesParent;

 protected:
  void OnHide() override;

  static Vec3 BackedAway(const BaseRewardAnimationUIItem& item, Vec3 target);
  void Land(BaseRewardAnimationUIItem& item, Vec3 target, MenuParticleType particle);

  RewardAnimationItems _cachedItems;  // those that have not landed yet

  BOOST_DESCRIBE_CLASS(EarnControllerBase, (MenuRewardControllerBase), (itemsParent, particlesParent), (), ())
};

// Flies boosters and super powers into the play button, one after the other.
class BoardElementEarnController : public EarnControllerBase {
 protected:
  void OnShow() override;

 private:
  void TakeItems(const BoardElementEarnData& data);
  void Fly(BaseRewardAnimationUIItem& item, Vec3 target, float startTime);

  ScalePunch _buttonPunch;

  BOOST_DESCRIBE_CLASS(BoardElementEarnController, (EarnControllerBase), (), (), ())
};

// Flies the double-rewards boost into its indicator on the play button.
class DoubleRewardsMenuController : public EarnControllerBase {
 protected:
  void OnShow() override;

 private:
  void Complete();

  BOOST_DESCRIBE_CLASS(DoubleRewardsMenuController, (EarnControllerBase), (), (), ())
};
