#pragma once
#include "meta/rewards/controllers/SubHudRewardControllerBase.h"

// Sends a handful of coins to the gold counter, which starts counting when the first one lands.
class GoldRewardController : public SubHudRewardControllerBase {
 public:
  float startMultiplier = 0.1f, endMultiplier = 0.075f;  // shape the delays between the coins

 protected:
  ::EventRewardType EventRewardType() const override { return ::EventRewardType::Gold; }
  Object* TargetTransformRef() const override;
  void OnShow() override;
  void OnHide() override;

 private:
  void OnCoinLanded();
  void RestorePoolParent();

  int _animItemCount = 0, _completedAnimItemCount = 0;

  BOOST_DESCRIBE_CLASS(GoldRewardController, (SubHudRewardControllerBase), (startMultiplier, endMultiplier), (), ())
};

// Flies the star of a won level from where the success panel showed it to the star counter.
class StarRewardController : public SubHudRewardControllerBase {
 protected:
  ::EventRewardType EventRewardType() const override { return ::EventRewardType::Star; }
  Object* TargetTransformRef() const override;
  void OnShow() override;
  void OnHide() override;

 private:
  void OnStarLanded();

  BOOST_DESCRIBE_CLASS(StarRewardController, (SubHudRewardControllerBase), (), (), ())
};

// Flies a refill, unlimited lives or a higher maximum to the lives counter.
class HealthRewardController : public SubHudRewardControllerBase {
 protected:
  ::EventRewardType EventRewardType() const override;
  Object* TargetTransformRef() const override;
  void OnShow() override;
  void OnHide() override;

 private:
  void OnHeartLanded();

  BOOST_DESCRIBE_CLASS(HealthRewardController, (SubHudRewardControllerBase), (), (), ())
};
