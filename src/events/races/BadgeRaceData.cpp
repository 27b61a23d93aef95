/*
 * Registers the race's remote settings and save data, queues saves, and turns reward entries and
 * answers into the forms that other code and the logs use. UpdateNonRewardedLeaderboardShownState
 * asks for a save by itself, while writing a saved field directly asks for none.
 */
#include "events/races/BadgeRaceData.h"

#include "engine/data/EnumWords.h"
#include "engine/data/Record.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const RemoteConfigDefinitionClass<BadgeRaceEventRemoteSettings> badgeRaceRemote;
static const SaveDefinitionClass<BadgeRaceEventSaveData> badgeRaceSave(SaveFieldType::OfServer);

void BadgeRaceEventSaveData::Save() { SaveManager::SaveClassAtFrameEnd<BadgeRaceEventSaveData>(); }

void BadgeRaceEventSaveData::UpdateNonRewardedLeaderboardShownState(bool value) {
  _isNonRewardedLeaderboardShown = value;
  Save();
}

std::vector<Game::MenuRewards::EventTypeAmount> BadgeRaceEventReward::GetEventTypeAmounts() const {
  std::vector<Game::MenuRewards::EventTypeAmount> amounts;
  for (const BadgeRaceEventRewardTypeAmount& entry : rewards)
    Game::Common::Utils::AddNamedReward(amounts, entry.reward, entry.count);
  return amounts;
}

// A null user list prints as 0, just like an empty one, and prevLeaderboardUsers is not counted in
// either case.
std::string BadgeRaceEventInformation::ToString() const {
  return Format("UserStatus : {}, RemainingTime : {}, UserCount : {}, Reward Count : {}", Engine::EnumName(userStatus),
                remainingTime, leaderboardUsers ? leaderboardUsers->size() : 0, leaderboardRewards.size());
}
