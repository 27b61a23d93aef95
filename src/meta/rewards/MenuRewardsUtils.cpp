/*
 * Answers two questions for the rewards, from the callbacks that features hook in and from the
 * level progress.
 */
#include "meta/rewards/MenuRewardsUtils.h"

#include "board/level/LevelManager.h"
#include "meta/rewards/MenuRewardsHook.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/EndlessLeagueManager.h"

bool MenuRewardsUtils::CheckIfMenuRewardShouldBeBlockedByEventManagerCases() {
  return MenuRewardsHook::Any(&MenuRewardsHook::Callbacks::ShouldBlockMenuRewardsUI);
}

bool MenuRewardsUtils::CheckIfMenuRewardsShouldBeBlockByOfflineCases() {
  const Ref<LevelManager>& levels = LevelManager::Instance();
  const bool isLeagueAhead = levels && levels->IsFinishedNormalLevels() && !EndlessLeagueManager::IsInEndlessLeague();
  // This tests for equality, so from level 3 on the first win no longer blocks anything.
  const bool hasWonFirstLevel = GlobalSaveData::Level() == 2;
  return isLeagueAhead || hasWonFirstLevel || MenuRewardsHook::Any(&MenuRewardsHook::Callbacks::WillShowUIAfterRewards);
}
