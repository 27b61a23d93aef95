#pragma once
#include "engine/text/LocalisedText.h"
#include "store/retention/AGiftManager.h"

// Gives a one-time gift after each milestone level, one per pass of the automatic popups.
class MilestoneRewardsManager : public AGiftManager<MilestoneRewardsManager> {
 public:
  Engine::LocalisedText milestoneRewardsTitleLocalizedString, milestoneRewardsDescriptionLocalizedString;

  static bool TryGetLevelFromStep(int step, int& level);
  static bool CanShowMilestoneRewards();
  static MenuRewardsDatas GetMilestoneRewards();  // of the step that was won last
  void ShowMilestoneRewards();

  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::MilestoneRewards; }
  bool WillMakeActionAfterMenuRewards() override;
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) override { ShowMilestoneRewards(); }

 private:
  BOOST_DESCRIBE_CLASS(MilestoneRewardsManager, (Component),
                       (milestoneRewardsTitleLocalizedString, milestoneRewardsDescriptionLocalizedString), (), ())
};
