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

// The word by which analytics, the backend and level texts know a value. It costs no allocation.
template <Engine::DescribedEnum E>
const std::string& ToStringFast(E value) {
  return WordTable::Of<E>().Find(static_cast<std::int64_t>(value));
}
// Analytics know the obstacle spawner by another word than the rest of the game.
const std::string& ToStringFast(PieceType value);

// "CI" and all that is unknown count as a normal level.
Level::LevelDifficulty ToLevelDifficulty(std::string_view difficulty);

bool IsFloatingReward(MenuRewards::MenuRewardsType rewardType);
bool IsChestReward(MenuRewards::MenuRewardsAcquireType acquireType);
::UI::Popups::Chest::Animation::ChestRewardType ToChestRewardType(MenuRewards::MenuRewardsAcquireType acquireType);

constexpr bool IsRandomGroup(PieceType pieceType) {
  return pieceType >= PieceType::RandomGroupA && pieceType <= PieceType::RandomGroupE;
}
constexpr bool RandomGroupsContains(std::optional<int> id) { return id && IsRandomGroup(static_cast<PieceType>(*id)); }

}  // namespace EnumExtensions
}  // namespace Game::Enum
