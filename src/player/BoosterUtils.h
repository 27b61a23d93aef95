#pragma once
#include <vector>

#include "foundation/Names.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/enums/GameTypes.h"

namespace Game::Common::Utils {

// The step of the win streak that boosters are given for: 0 to 3.
int GetBoosterWinStreakCount();
std::vector<int> GetBoosterWinStreakRewardTypes(int winStreakCount);
std::vector<int> GetBoosterWinStreakRewardCounts(int winStreakCount);

int GetSuperPowerUnlockLevel(Enum::SuperPowerType superPowerType);
int GetHighestBoosterUnlockLevel();

Enum::PurchasePopupType Convert(Enum::SuperPowerType type);
Enum::PurchasePopupType Convert(Enum::BoosterType type);

// Goes on only when the player can pay.
void CostCheckAndContinue(int cost, const Action<>& action);

// One entry a kind with the sum of its amounts, in the order in which the kinds first occur.
std::vector<MenuRewards::EventTypeAmount> MergeEventTypeAmounts(
    const std::vector<MenuRewards::EventTypeAmount>& eventTypeAmounts);

}  // namespace Game::Common::Utils
