/*
 * Answers booster questions from RemoteConfigs and the saved player state, and holds small
 * conversions for rewards and purchases. A win streak is first cut to a tier, and the tier then
 * selects the reward types and the reward counts. Nothing here changes the save data itself.
 */
#include "player/BoosterUtils.h"

#include "foundation/config/RemoteConfigs.h"
#include "player/GlobalSaveData.h"

namespace Game::Common::Utils {

// The saved streak may run past 3, so a streak of 7 gives tier 3.
int GetBoosterWinStreakCount() { return std::clamp(GlobalSaveData::_boosterWinStreakCount, 0, 3); }

// Tier 3 also covers larger numbers, so an uncut streak works too; 0 or less yields an empty list.
std::vector<int> GetBoosterWinStreakRewardTypes(int winStreakCount) {
  if (winStreakCount >= 3) return RemoteConfigs::WinStreak3RewardTypes;
  if (winStreakCount == 2) return RemoteConfigs::WinStreak2RewardTypes;
  if (winStreakCount == 1) return RemoteConfigs::WinStreak1RewardTypes;
  return {};
}

std::vector<int> GetBoosterWinStreakRewardCounts(int winStreakCount) {
  if (winStreakCount >= 3) return RemoteConfigs::WinStreak3RewardCounts;
  if (winStreakCount == 2) return RemoteConfigs::WinStreak2RewardCounts;
  if (winStreakCount == 1) return RemoteConfigs::WinStreak1RewardCounts;
  return {};
}

int GetSuperPowerUnlockLevel(SuperPowerType superPowerType) {
  switch (superPowerType) {
    case SuperPowerType::TileBreaker: return RemoteConfigs::TileBreakerUnlockLevel;
    case SuperPowerType::RowBreaker: return RemoteConfigs::RowBreakerUnlockLevel;
    case SuperPowerType::ColumnBreaker: return RemoteConfigs::ColumnBreakerUnlockLevel;
  }
  // Reached for a value outside the three cases.
  return 10;
}

int GetHighestBoosterUnlockLevel() {
  return std::max({RemoteConfigs::BoosterRocketUnlockLevel, RemoteConfigs::BoosterBombUnlockLevel,
                   RemoteConfigs::BoosterColorBlasterUnlockLevel});
}

PurchasePopupType Convert(SuperPowerType type) {
  if (type == SuperPowerType::ColumnBreaker) return PurchasePopupType::ColumnBreaker;
  // Any type other than the two tested ends up as TileBreaker.
  return type == SuperPowerType::RowBreaker ? PurchasePopupType::RowBreaker : PurchasePopupType::TileBreaker;
}

PurchasePopupType Convert(BoosterType type) {
  if (type == BoosterType::ColorBlaster) return PurchasePopupType::ColorBlasterBooster;
  return type == BoosterType::Bomb ? PurchasePopupType::BombBooster : PurchasePopupType::RocketBooster;
}

// The gold is compared but not taken, so paying is left to the action. While the gold is still -1,
// even a cost of 0 does not pass.
void CostCheckAndContinue(int cost, const Action<>& action) {
  if (GlobalSaveData::_playerGold >= cost) action();
}

std::vector<MenuRewards::EventTypeAmount> MergeEventTypeAmounts(
    const std::vector<MenuRewards::EventTypeAmount>& eventTypeAmounts) {
  std::vector<MenuRewards::EventTypeAmount> merged;
  for (const auto& each : eventTypeAmounts) {
    // Entries (A, 2), (B, 1), (A, 3) become (A, 5), (B, 1).
    const auto same = std::find_if(merged.begin(), merged.end(),
                                   [&](const auto& other) { return other.EventRewardType == each.EventRewardType; });
    if (same != merged.end())
      same->Amount += each.Amount;
    else
      merged.push_back(each);
  }
  return merged;
}

}  // namespace Game::Common::Utils
