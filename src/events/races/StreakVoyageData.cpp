/*
 * Registers the remote settings and the saved record of the streak voyage, and turns the named
 * rewards of a stage into typed amounts.
 */
#include "events/races/StreakVoyageData.h"

#include "engine/data/Record.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

static const RemoteConfigDefinitionClass<StreakVoyageRemoteSettings> streakVoyageRemote;
static const SaveDefinitionClass<StreakVoyageSaveData> streakVoyageSave(SaveFieldType::OfServer);

std::vector<Game::MenuRewards::EventTypeAmount> StreakVoyageEventInformation::GetConvertedRewards(
    int stageIndex) const {
  std::vector<Game::MenuRewards::EventTypeAmount> rewards;
  // The manager passes userStep - 1, so a userStep of -1, which means no answer yet, arrives as -2
  // and gives an empty list.
  if (stageIndex < 0 || stageIndex >= static_cast<int>(leaderboardRewards.size())) return rewards;
  for (const StreakVoyageEventRewardTypeAmount& entry : leaderboardRewards[stageIndex].rewards)
    Game::Common::Utils::AddNamedReward(rewards, entry.reward, entry.count);
  return rewards;
}
