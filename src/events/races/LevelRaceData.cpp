/*
 * Ties the level race's remote settings and saved fields to their stores, and sorts the backend's
 * flat reward list by rank.
 */
#include "events/races/LevelRaceData.h"

#include "engine/data/Record.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"

static const RemoteConfigDefinitionClass<LevelRaceRemoteSettings> levelRaceRemote;
static const SaveDefinitionClass<LevelRaceSaveData> levelRaceSave(SaveFieldType::OfServer);

std::map<int, std::vector<Game::MenuRewards::EventTypeAmount>> LevelRaceEventInformation::GetConvertedRewards() const {
  // Ranks 1 to 3 exist from the start: one without rewards keeps an empty list, and entries of
  // other ranks are dropped.
  std::map<int, std::vector<Game::MenuRewards::EventTypeAmount>> rewards{{1, {}}, {2, {}}, {3, {}}};
  for (const LevelRaceEventRewardTypeAmount& entry : leaderboardRewards.rewards)
    if (const auto rank = rewards.find(entry.rank); rank != rewards.end())
      Game::Common::Utils::AddNamedReward(rank->second, entry.reward, entry.count);
  return rewards;
}
