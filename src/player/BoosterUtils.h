#pragma once
#include <vector>

#include "foundation/Names.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/enums/GameTypes.h"

namespace Game::Common::Utils {

// The win streak tier that boosters are granted for: 0 to 3.
int GetBoosterWinStreakCount();
std::vector<int> GetBoosterWinStreakRewardTypes(int winStreakCount);
std::vector<int> GetBoosterWinStreakRewardCounts(int winStreakCount);

int GetSuperPowerUnlockLevel(Enum::SuperPowerType superPowerType);
int GetHighestBoosterUnlockLevel();

Enum::PurchasePopupType Convert(Enum::SuperPowerType type);
Enum::PurchasePopupType Convert(Enum::BoosterType type);

// Calls the action only if the player has enough gold.
void CostCheckAndContinue(int cost, const Action<>& action);

// Sums the amounts per reward type, in the order in which the types first occur.
std::vector<MenuRewards::EventTypeAmount> MergeEventTypeAmounts(
    const std::vector<MenuRewards::EventTypeAmount>& eventTypeAmounts);

}  // namespace Game::Common::Utils
