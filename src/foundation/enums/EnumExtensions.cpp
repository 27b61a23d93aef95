/*
 * Converts enum values to words, difficulty words back to values, and sorts reward types into
 * floating and chest rewards. For a PieceType, the non-template ToStringFast is preferred over the
 * template and replaces a single name.
 */
#include "foundation/enums/EnumExtensions.h"

namespace Game::Enum::inline EnumExtensions {

const std::string& ToStringFast(PieceType value) {
  // Static, because the returned reference must outlive the call.
  static const std::string spawner = "ObstacleSpawnerPieceBox";
  return value == PieceType::ObstacleSpawner ? spawner
                                             : WordTable::Of<PieceType>().Find(static_cast<std::int64_t>(value));
}

LevelDifficulty ToLevelDifficulty(std::string_view difficulty) {
  using enum LevelDifficulty;
  // The match is exact and case-sensitive. N is not tried, since it is the fallback anyway.
  for (const LevelDifficulty known : {H, VH, B, M})
    if (ToStringFast(known) == difficulty) return known;
  return N;
}

bool IsFloatingReward(MenuRewards::MenuRewardsType rewardType) {
  using enum MenuRewards::MenuRewardsType;
  switch (rewardType) {
    case RushEventProgress:
    case BadgeRaceEventProgress:
    case TeamProgressiveEventProgress:
    case PiggyBank:
    case TeamBattleEventProgress:
    case JourneyPassEvent:
    case WinStreakEvent:
    case DoubleColorBlasterEvent:
    case TriplePlaneEvent:
    case FloatingRewards:
    case LevelRace: return true;
    // A new reward type counts as not floating until it is listed above.
    default: return false;
  }
}

bool IsChestReward(MenuRewards::MenuRewardsAcquireType acquireType) {
  // Derived from the switch below, so a new chest type has to be added there only.
  return ToChestRewardType(acquireType) != ::UI::Popups::Chest::Animation::ChestRewardType::none;
}

::UI::Popups::Chest::Animation::ChestRewardType ToChestRewardType(MenuRewards::MenuRewardsAcquireType acquireType) {
  using Chest = ::UI::Popups::Chest::Animation::ChestRewardType;
  switch (acquireType) {
    case MenuRewards::MenuRewardsAcquireType::ChestGold: return Chest::gold;
    case MenuRewards::MenuRewardsAcquireType::ChestSilver: return Chest::silver;
    case MenuRewards::MenuRewardsAcquireType::ChestBronze: return Chest::bronze;
    default: return Chest::none;
  }
}

}  // namespace Game::Enum::inline EnumExtensions
