#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "foundation/enums/ItemTypes.h"
#include "foundation/enums/LevelDifficulty.h"
#include "foundation/enums/RewardTypes.h"
#include "foundation/enums/WordTable.h"

namespace Game::Enum {
inline namespace EnumExtensions {

// Returns the name that analytics, the backend and level files use for a value, without allocating.
template <Engine::DescribedEnum E>
const std::string& ToStringFast(E value) {
  return WordTable::Of<E>().Find(static_cast<std::int64_t>(value));
}
// Analytics use a different name for the obstacle spawner.
const std::string& ToStringFast(PieceType value);

// "CI" and unknown values give the normal difficulty.
LevelDifficulty ToLevelDifficulty(std::string_view difficulty);

bool IsFloatingReward(MenuRewards::MenuRewardsType rewardType);
bool IsChestReward(MenuRewards::MenuRewardsAcquireType acquireType);
::UI::Popups::Chest::Animation::ChestRewardType ToChestRewardType(MenuRewards::MenuRewardsAcquireType acquireType);

constexpr bool IsRandomGroup(PieceType pieceType) {
  return pieceType >= PieceType::RandomGroupA && pieceType <= PieceType::RandomGroupE;
}
constexpr bool RandomGroupsContains(std::optional<int> id) { return id && IsRandomGroup(static_cast<PieceType>(*id)); }

}  // namespace EnumExtensions
}  // namespace Game::Enum
