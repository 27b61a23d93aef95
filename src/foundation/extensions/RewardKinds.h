/*
 * Sorts reward kinds into groups, converts them to booster and super power types, and searches
 * reward lists for gold or health. The predicates answer with a bool where the converters throw,
 * so test an arbitrary kind before converting it.
 */
#pragma once
#include <vector>

#include "foundation/economy/EventTypeAmount.h"
#include "foundation/enums/GameTypes.h"

// Which gifts belong together.
namespace Game::Common {
inline namespace Extensions {

using EventSystem::ProgressiveEvent::EventRewardType;

bool IsTimedReward(EventRewardType type);
bool IsBoosterReward(EventRewardType type);
bool IsSuperPowerReward(EventRewardType type);
bool IsBoardElementReward(EventRewardType type);
bool IsHudReward(EventRewardType type);

// Throw "Undefined conversion" for every other kind.
Enum::BoosterType ConvertRewardToBoosterType(EventRewardType type);
Enum::SuperPowerType ConvertRewardToSuperPowerType(EventRewardType type);

bool ContainsGold(const std::vector<MenuRewards::EventTypeAmount>& rewards);
bool ContainsHealth(const std::vector<MenuRewards::EventTypeAmount>& rewards);

}  // namespace Extensions
}  // namespace Game::Common
