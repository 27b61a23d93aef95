/*
 * Declares checks that accept any reward type and conversions that accept just a few, so callers
 * should check before they convert.
 */
#pragma once
#include <vector>

#include "foundation/economy/EventTypeAmount.h"
#include "foundation/enums/GameTypes.h"

// Classifies reward types.
namespace Game::Common {
// Being inline, it lets callers write Game::Common::IsTimedReward without naming Extensions.
inline namespace Extensions {

using EventSystem::ProgressiveEvent::EventRewardType;

bool IsTimedReward(EventRewardType type);
bool IsBoosterReward(EventRewardType type);
bool IsSuperPowerReward(EventRewardType type);
bool IsBoardElementReward(EventRewardType type);
// Overlaps with IsTimedReward: UnlimitedHealthBooster is in both.
bool IsHudReward(EventRewardType type);

// These throw "Undefined conversion" for any other type.
Enum::BoosterType ConvertRewardToBoosterType(EventRewardType type);
Enum::SuperPowerType ConvertRewardToSuperPowerType(EventRewardType type);

bool ContainsGold(const std::vector<MenuRewards::EventTypeAmount>& rewards);
bool ContainsHealth(const std::vector<MenuRewards::EventTypeAmount>& rewards);

}  // namespace Extensions
}  // namespace Game::Common
