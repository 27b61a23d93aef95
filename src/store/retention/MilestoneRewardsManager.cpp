/*
 * Gives milestone gifts one at a time, in the order of their steps. Progress is the saved
 * LastWonMilestoneReward: CanShowMilestoneRewards looks at the step after it, and
 * ShowMilestoneRewards advances it, then grants, saves and shows the gift.
 */
#include "store/retention/MilestoneRewardsManager.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "foundation/enums/EconomyWords.h"
#include "player/GlobalSaveData.h"
#include "store/retention/MilestoneRewards.h"

ENGINE_COMPONENT(MilestoneRewardsManager);

bool MilestoneRewardsManager::TryGetLevelFromStep(int step, int& level) {
  level = -1;
  for (const MilestoneRewardsRemoteSettings::Milestone& milestone : MilestoneRewardsRemoteSettings::Milestones())
    if (milestone.Step == step) {
      level = milestone.Level;
      return true;
    }
  return false;
}

// The milestone must lie below the player's level, so 50 is met at level 51. If the next step is
// missing from the settings, later ones wait too.
bool MilestoneRewardsManager::CanShowMilestoneRewards() {
  int level = 0;
  return MilestoneRewardsRemoteSettings::MilestoneRewardsActive &&
         TryGetLevelFromStep(MilestoneRewardsSaveData::LastWonMilestoneReward + 1, level) &&
         level < GlobalSaveData::Level();
}

bool MilestoneRewardsManager::WillMakeActionAfterMenuRewards() {
  return EventSystemController::EventSystemState() != EventSystemState::LevelEndLose && CanShowMilestoneRewards();
}

MenuRewardsDatas MilestoneRewardsManager::GetMilestoneRewards() {
  // The columns are gold, minutes of unlimited lives and minutes of boosters, and step 1 uses the
  // first row. A step outside 1..6 gives no records.
  static constexpr GiftContents Gifts[] = {{200, 15, 5},  {250, 15, 10}, {250, 15, 15},
                                           {350, 30, 15}, {500, 30, 30}, {1000, 60, 60}};
  const int step = MilestoneRewardsSaveData::LastWonMilestoneReward;
  return step >= 1 && step <= std::ssize(Gifts) ? Gifts[step - 1].ToRecords() : MenuRewardsDatas();
}

void MilestoneRewardsManager::ShowMilestoneRewards() {
  int level = 0;
  // The step is advanced first because GetMilestoneRewards and the claim text read it. If it has
  // no configured level, the texts name the level before the player's current one.
  if (!TryGetLevelFromStep(++MilestoneRewardsSaveData::LastWonMilestoneReward, level))
    level = GlobalSaveData::Level() - 1;
  const auto withLevel = [level](const Engine::LocalisedText& text) {
    return Engine::Replace(text.Text(), "{[LEVEL_COUNT]}", Engine::ToText(level));
  };
  const std::string claim = Format("milestone/{}", MilestoneRewardsSaveData::LastWonMilestoneReward);
  GrantAndShow<MilestoneRewardsSaveData>(
      GetMilestoneRewards(), DiffInfo{DiffReason::milestone_rewards, DiffReasonAction::milestone_collect}.Once(claim),
      withLevel(milestoneRewardsTitleLocalizedString), withLevel(milestoneRewardsDescriptionLocalizedString));
}
