/*
 * Sorts reward types into groups and converts some of them to booster or super power types. The
 * groups overlap, so a type can belong to several at once. The timed and HUD checks name their
 * members, while the booster and super power checks compare positions in the enum. The two list
 * checks look for a reward of a kind and ignore its amount.
 */
#include "foundation/utils/RewardKinds.h"

#include <algorithm>
#include <stdexcept>

namespace Game::Common::inline Extensions {

using enum EventSystem::ProgressiveEvent::EventRewardType;

bool IsTimedReward(EventRewardType type) {
  switch (type) {
    case PropellerBoosterTimed:
    case RocketBoosterTimed:
    case BombBoosterTimed:
    case ColorBlasterBoosterTimed:
    case UnlimitedHealthBooster:
    case DoubleBoosterTimed: return true;
    // A new timed type counts as untimed until it gets a case here.
    default: return false;
  }
}

// Depends on the order of the enum: whatever lies between these two values, both included, is a
// booster. Inserting or moving a value there changes the result.
bool IsBoosterReward(EventRewardType type) { return type >= PropellerBooster && type <= ColorBlasterBoosterTimed; }

// The same kind of inclusive range, so the super powers must stay together in the enum.
bool IsSuperPowerReward(EventRewardType type) { return type >= TileBreakerPower && type <= ColumnBreakerPower; }

bool IsBoardElementReward(EventRewardType type) { return IsBoosterReward(type) || IsSuperPowerReward(type); }

bool IsHudReward(EventRewardType type) {
  switch (type) {
    case Gold:
    case UnlimitedHealthBooster:
    case Star:
    case MaxHealth:
    case Health: return true;
    default: return false;
  }
}

// Passing IsBoosterReward is not enough for this call: PropellerBooster starts that range but has
// no case here, so it throws.
Enum::BoosterType ConvertRewardToBoosterType(EventRewardType type) {
  switch (type) {
    case RocketBooster:
    // The timed and the plain reward give the same booster. Callers that need the difference must
    // ask IsTimedReward.
    case RocketBoosterTimed: return Enum::BoosterType::Rocket;
    case BombBooster:
    case BombBoosterTimed: return Enum::BoosterType::Bomb;
    case ColorBlasterBooster:
    case ColorBlasterBoosterTimed: return Enum::BoosterType::ColorBlaster;
    default: throw std::invalid_argument("Undefined conversion");
  }
}

Enum::SuperPowerType ConvertRewardToSuperPowerType(EventRewardType type) {
  switch (type) {
    case TileBreakerPower: return Enum::SuperPowerType::TileBreaker;
    case RowBreakerPower: return Enum::SuperPowerType::RowBreaker;
    case ColumnBreakerPower: return Enum::SuperPowerType::ColumnBreaker;
    default: throw std::invalid_argument("Undefined conversion");
  }
}

bool ContainsGold(const std::vector<MenuRewards::EventTypeAmount>& rewards) {
  // An empty list contains no gold.
  return std::any_of(rewards.begin(), rewards.end(), [](const auto& reward) { return reward.EventRewardType == Gold; });
}

bool ContainsHealth(const std::vector<MenuRewards::EventTypeAmount>& rewards) {
  return std::any_of(rewards.begin(), rewards.end(), [](const auto& reward) {
    // The same three health types as in IsHudReward.
    return reward.EventRewardType == UnlimitedHealthBooster || reward.EventRewardType == MaxHealth ||
           reward.EventRewardType == Health;
  });
}

}  // namespace Game::Common::inline Extensions
