/*
 * Decides which special piece a link makes and which combo two pieces form. GetLinkRewards turns
 * the configured lengths into a short sorted list, and the questions about link lengths are
 * answered from it. An entry names only a family, so GetSpecialPieceTypeForCurrentLinkCount then
 * picks the direction of a rocket or the colour of a blaster. Rocket choices can depend on the
 * priorities of the row and column, on the linked cells and on _seed, which stays the same until
 * ResetRocketGenerations is called.
 */
#include "board/grid/LinkRules.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/ItemMeta.h"
#include "board/level/LevelManager.h"
#include "board/link/BoardLinkController.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/specials/propeller/PropellerAnimationType.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "engine/base/Random.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/EnumExtensions.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialManager.h"

using Game::SpecialPiece::SpecialComboPieceType;

namespace Game::Common::BoardUtils {

namespace {

// GetBestRocketType ignores a difference between row and column unless the larger total is above
// this value.
constexpr int NotableRowPriority = 10;

// The seed is fixed for a level, so the same link always makes the same rocket there.
std::uint32_t _seed = 0;

// Different cells may share a hash: (5, 1) gives 5 ^ 4 = 1, the same as (1, 0). That is enough
// here, since the result only has to be repeatable.
std::uint32_t HashOf(Vec2Int location) {
  const auto hash = static_cast<std::uint32_t>(location.x) ^ (static_cast<std::uint32_t>(location.y) << 2);
  return static_cast<std::int32_t>(hash) < 0 ? 0 - hash : hash;
}

// Spreads the bits of the seed, because the caller uses only the lowest one. For example, 1
// becomes 270369, which is odd and means a horizontal rocket. Zero stays zero.
std::uint32_t XorShift(std::uint32_t value) {
  value ^= value << 13;
  value ^= value >> 17;
  return value ^ (value << 5);
}

// A rocket type cached by the tutorial wins over everything else. After that comes the choice by
// board priorities, if it is switched on, and last the random rocket that BoardLinkController
// holds for the link.
PieceType ChooseRocket(const Piece& lastPiece, const Pieces& pieces) {
  if (const auto& tutorials = TutorialManager::Instance();
      tutorials && IsAnyRocketPieceType(tutorials->CachedSpecialPieceType))
    return tutorials->CachedSpecialPieceType;
  // The roll is made only when both conditions before it hold. It yields 1 to 100, so a percentage
  // of 30 succeeds for 1 to 30, 0 turns the feature off and 100 lets every roll succeed.
  const bool isSmart = BoardManager::Instance()->IsContinueWithExtraMoveUsed && RemoteConfigs::PlayOnRocketSmartSpawn &&
                       Engine::Random().Range(1, 101) <= RemoteConfigs::PlayOnRocketSmartSpawnPercent;
  if (isSmart || RemoteConfigs::rocketUseSmartSpawn) return GetBestRocketType(lastPiece.Location, &pieces);
  return BoardLinkController::GetRocketToGenerateRandomInLink();
}

// The most frequent colour of the level; None when it has none.
PieceType MostFrequentBasicPiece(const std::vector<PieceType>& ignoredBlasters) {
  PieceType mostFrequent = PieceType::None;
  int weight = 0;
  for (const PieceWeight& entry : LevelManager::Instance()->CurrentLevel()->defaultPieceWeights) {
    const auto type = static_cast<PieceType>(entry.pieceId);
    // Only a strictly larger weight replaces the current one. With Red 20, Blue 30 and Green 30 in
    // this order Blue wins, and a colour of weight 0 is never chosen.
    if (!IsBasicPiece(type) || entry.weight <= weight) continue;
    // The list holds blaster types, so the colour is converted before it is looked up.
    if (Contains(ignoredBlasters, GetColorBlastOfGivenPieceType(type))) continue;
    mostFrequent = type;
    weight = entry.weight;
  }
  return mostFrequent;
}

// The result when it does not depend on the colours; otherwise None.
PieceType ColorlessBlaster() {
  // The rainbow blaster comes before the coin check, so it also applies in bonus levels.
  if (RemoteConfigs::RainbowBlasterIsActive) return PieceType::RainbowBlaster;
  const bool isCoinLevel = LevelManager::Instance()->CurrentLevel()->IsBonus();
  if (isCoinLevel)
    for (const auto& cell : AllBoardCells)
      if (cell->IsPiece() && cell->Piece()->GetPieceType() == PieceType::CoinPiece) return PieceType::ColorBlasterCoin;
  return PieceType::None;
}

}  // namespace

LinkRewards GetLinkRewards() {
  // A configured length of -1 switches a reward off. For the propeller, 0 and other negative
  // values do so too.
  constexpr int off = -1;
  const int propeller = RemoteConfigs::PropellerSpawnLinkCount;
  LinkRewards rewards;
  // The last one that a link reaches wins, so of two with the same length the later one in this list.
  for (const LinkReward& reward : {LinkReward{RemoteConfigs::BlasterMinRequirement, PieceType::ColorBlasterBlue},
                                   {RemoteConfigs::BombMinRequirement, PieceType::Bomb},
                                   {RemoteConfigs::RocketMinRequirement, PieceType::RocketHorizontal},
                                   {propeller > 0 ? propeller : off, PieceType::Propeller}})
    if (reward.Length != off) rewards.push_back(reward);
  // The sort has to be stable to keep the order of the list among equal lengths. If bomb and
  // rocket both need 7, the rocket stays behind the bomb, and a link of 7 makes the rocket.
  std::stable_sort(rewards.begin(), rewards.end(),
                   [](const LinkReward& a, const LinkReward& b) { return a.Length < b.Length; });
  return rewards;
}

// As the list is sorted, the count also tells the position of the best reward: with lengths 5, 7
// and 9, a link of 8 has reached 2, and the second entry is its result.
int CountReachedLinkRewards(int length) {
  const LinkRewards rewards = GetLinkRewards();
  return static_cast<int>(std::count_if(rewards.begin(), rewards.end(),
                                        [length](const LinkReward& reward) { return length >= reward.Length; }));
}

PieceType GetSpecialPieceTypeForLinkLength(int length) {
  const int reached = CountReachedLinkRewards(length);
  // Zero is handled apart, because reached - 1 would turn into a huge index.
  return reached == 0 ? PieceType::None : GetLinkRewards()[static_cast<std::size_t>(reached - 1)].Type;
}

int GetMinimumSpecialPieceRequirement() {
  const LinkRewards rewards = GetLinkRewards();
  return rewards.empty() ? -1 : rewards.front().Length;
}

// Compares priorities instead of types, so a vertical rocket finds the entry of RocketHorizontal
// and a red blaster that of ColorBlasterBlue. This works only while each family has a priority of
// its own. Basic pieces have priority 0, which no reward has, and get -1.
int GetSpecialPieceTypeMinimumRequirementForLink(PieceType pieceType) {
  const int priority = GetPieceTypePriorityValue(pieceType);  // the same for a whole family
  for (const LinkReward& reward : GetLinkRewards())
    if (GetPieceTypePriorityValue(reward.Type) == priority) return reward.Length;
  return -1;
}

// Every id from Green to Purple counts as a colour, so the order of PieceType matters here: a
// value put between them would become a basic piece.
bool IsBasicPiece(int pieceId) {
  return pieceId >= static_cast<int>(PieceType::Green) && pieceId <= static_cast<int>(PieceType::Purple);
}

bool IsItemIdColorBlaster(int itemId) {
  // The coloured blasters are tested as a range, the coin and rainbow blasters one by one.
  return (itemId >= static_cast<int>(PieceType::ColorBlasterGreen) &&
          itemId <= static_cast<int>(PieceType::ColorBlasterPurple)) ||
         itemId == static_cast<int>(PieceType::ColorBlasterCoin) ||
         itemId == static_cast<int>(PieceType::RainbowBlaster);
}

bool IsAnyRocketPieceType(PieceType pieceType) {
  return pieceType == PieceType::RocketVertical || pieceType == PieceType::RocketHorizontal;
}

bool IsSpecialPiece(int pieceId) {
  // This too relies on the order of PieceType: whatever lies from Propeller to Bomb is special.
  return (pieceId >= static_cast<int>(PieceType::Propeller) && pieceId <= static_cast<int>(PieceType::Bomb)) ||
         IsItemIdColorBlaster(pieceId);
}

PieceType GetColorBlastOfGivenPieceType(PieceType pieceType) {
  if (pieceType == PieceType::CoinPiece) return PieceType::ColorBlasterCoin;
  // The blasters must follow the same colour order as the basic pieces, since one distance serves
  // them all. If Green were 1 and ColorBlasterGreen 11, the piece with id 3 would get blaster 13.
  constexpr int apart = static_cast<int>(PieceType::ColorBlasterGreen) - static_cast<int>(PieceType::Green);
  return IsBasicPiece(pieceType) ? static_cast<PieceType>(static_cast<int>(pieceType) + apart) : PieceType::None;
}

// GetRandomBasicPieceType picks from this list by index, so a colour missing here would never be
// drawn.
const std::vector<PieceType>& GetBasicPieceTypes() {
  static const std::vector types{PieceType::Yellow, PieceType::Red, PieceType::Blue, PieceType::Green,
                                 PieceType::Purple};
  return types;
}

PieceType GetSpecialPieceTypeForCurrentLinkCount(int linkCount, const Piece& lastPiece, int pieceId,
                                                 const Pieces& pieces) {
  // A recorded id is returned as it is, without looking at the length or the settings, so that a
  // replay gets the same piece.
  if (pieceId != -1) return static_cast<PieceType>(pieceId);
  const PieceType type = GetSpecialPieceTypeForLinkLength(linkCount);
  // The type from the list only says that it is a rocket; the direction is chosen here.
  if (IsAnyRocketPieceType(type)) return ChooseRocket(lastPiece, pieces);
  if (!IsAnyColorBlasterPieceType(type)) return type;
  // The last piece gives the colour, so a link that ends on a coin makes the coin blaster. If that
  // piece is neither a coin nor a basic piece, the result is None.
  return RemoteConfigs::RainbowBlasterIsActive ? PieceType::RainbowBlaster
                                               : GetColorBlastOfGivenPieceType(lastPiece.GetPieceType());
}

PieceType GetSpecialPieceTypeForCurrentLinkCount(const Pieces& pieces) {
  // Without this check, back() would be called on an empty list, which is undefined.
  if (pieces.empty()) return PieceType::None;
  return GetSpecialPieceTypeForCurrentLinkCount(static_cast<int>(pieces.size()), *pieces.back(), -1, pieces);
}

// First compares what a rocket would hit along the row and along the column. If that does not
// settle it, the shape of the board decides when no pieces are given, and a repeatable hash when
// they are.
PieceType GetBestRocketType(Vec2Int location, const Pieces* pieces) {
  const int row = PropellerUtils::GetRowTotalPropellerPriorityValue(location.y);
  const int column = PropellerUtils::GetColumnTotalPropellerPriorityValue(location.x);
  // Totals of 14 for the row and 9 for the column give a horizontal rocket. With 8 and 3 neither
  // is notable, and with 14 and 14 there is no winner, so both cases go on to the rules below.
  if (std::max(row, column) > NotableRowPriority && row != column)
    return row > column ? PieceType::RocketHorizontal : PieceType::RocketVertical;

  if (!pieces) {
    const int columnHeight = GetTopCellYLocationOnColumn(location.x) + 1;
    // Prefers the longer line: a column of 9 cells on a board with 8 columns gives a vertical
    // rocket. Equal lengths give a vertical one too.
    return columnHeight < GetColumnCount() ? PieceType::RocketHorizontal : PieceType::RocketVertical;
  }
  std::uint32_t seed = _seed;
  // A sum does not depend on the order of the pieces. The given location is added once more below,
  // so the end of the link still has an influence. Overflow merely wraps, as the type is unsigned.
  for (const auto& piece : *pieces) seed += HashOf(piece->Location);
  seed += HashOf(location);
  return XorShift(seed) % 2 == 1 ? PieceType::RocketHorizontal : PieceType::RocketVertical;
}

// After this, the same link may make the other rocket. Calling it in the middle of a level could
// therefore make a preview differ from the result.
void ResetRocketGenerations() { _seed = static_cast<std::uint32_t>(Time::Now()); }

PieceType GetRandomRocketType() {
  // The upper bound is excluded, so the roll is 0 or 1.
  return Engine::Random().Range(0, 2) == 0 ? PieceType::RocketHorizontal : PieceType::RocketVertical;
}

PieceType GetRandomBasicPieceType() {
  const auto& types = GetBasicPieceTypes();
  return types[static_cast<std::size_t>(Engine::Random().Range(0, static_cast<int>(types.size())))];
}

PieceType GetColorBlasterTypeWithMaxPieceWeight() {
  if (const PieceType blaster = ColorlessBlaster(); blaster != PieceType::None) return blaster;
  const PieceType mostFrequent = MostFrequentBasicPiece({});
  // A level without weighted colours gets the yellow blaster, so the result is never None.
  return mostFrequent == PieceType::None ? PieceType::ColorBlasterYellow : GetColorBlastOfGivenPieceType(mostFrequent);
}

// Differs from the overload above in two ways: it can skip the blaster colours that boosters have
// already placed, and it falls back to a random colour instead of yellow. That random colour may
// be one of the skipped ones.
PieceType GetColorBlasterTypeWithMaxPieceWeight(bool isIgnoringAlreadyExisted) {
  if (const PieceType blaster = ColorlessBlaster(); blaster != PieceType::None) return blaster;
  const PieceType mostFrequent = MostFrequentBasicPiece(
      isIgnoringAlreadyExisted ? BoardManager::Instance()->PlacedBoosterColorBlasterTypes : std::vector<PieceType>());
  return GetColorBlastOfGivenPieceType(mostFrequent == PieceType::None ? GetRandomBasicPieceType() : mostFrequent);
}

SpecialComboPieceType GetSpecialPieceTypeFromTwoPieceType(PieceType first, PieceType second) {
  using enum SpecialComboPieceType;
  // The order must match the rows and columns of the table below, because the values are used as
  // its indices.
  enum Family { Propeller, Vertical, Horizontal, Bomb, Blaster, Plain, Other };
  const auto familyOf = [](PieceType type) {
    if (type == PieceType::Propeller) return Propeller;
    if (type == PieceType::RocketVertical) return Vertical;
    if (type == PieceType::RocketHorizontal) return Horizontal;
    if (type == PieceType::Bomb) return Bomb;
    if (IsAnyColorBlasterPieceType(type)) return Blaster;
    return IsBasicPiece(type) || type == PieceType::CoinPiece ? Plain : Other;
  };
  // Indexed by the family of each piece. A pair without a combo explodes like two bombs.
  constexpr SpecialComboPieceType PP = PropellerWithPropeller, PV = PropellerWithVerticalRocket,
                                  PH = PropellerWithHorizontalRocket, PB = PropellerWithBomb,
                                  PC = PropellerWithColorBlaster, RR = RocketWithRocket, RB = RocketWithBomb,
                                  RC = RocketWithColorBlaster, BB = BombWithBomb, BC = BombWithColorBlaster,
                                  CC = ColorBlasterWithColorBlaster, CN = RainbowBlasterWithNonSpecialPiece;
  // The table is symmetric, so it does not matter which piece comes first: bomb and vertical
  // rocket read row 3, column 1, the reverse reads row 1, column 3, and both give RB. A new entry
  // has to be made on both sides of the diagonal.
  constexpr SpecialComboPieceType combos[7][7] = {
      {PP, PV, PH, PB, PC, BB, BB},                                // propeller
      {PV, RR, RR, RB, RC, BB, BB},                                // rockets
      {PH, RR, RR, RB, RC, BB, BB}, {PB, RB, RB, BB, BC, BB, BB},  // bomb
      {PC, RC, RC, BC, CC, CN, BB},                                // colour blasters
      {BB, BB, BB, BB, CN, BB, BB},                                // basic pieces and coins
      {BB, BB, BB, BB, BB, BB, BB},
  };
  return combos[familyOf(first)][familyOf(second)];
}

// The numbers also identify families: GetSpecialPieceTypeMinimumRequirementForLink treats equal
// values as the same family, so two families must not share one.
int GetPieceTypePriorityValue(PieceType pieceType) {
  if (pieceType == PieceType::Propeller) return 11;
  if (IsAnyColorBlasterPieceType(pieceType)) return 10;
  if (pieceType == PieceType::Bomb) return 8;
  return IsAnyRocketPieceType(pieceType) ? 6 : 0;
}

PropellerAnimationType GetPropellerAnimationTypeFromSpecialComboType(SpecialComboPieceType type) {
  switch (type) {
    case SpecialComboPieceType::PropellerWithPropeller: return PropellerAnimationType::PropellerWithPropeller;
    case SpecialComboPieceType::PropellerWithBomb: return PropellerAnimationType::WithBomb;
    case SpecialComboPieceType::PropellerWithHorizontalRocket: return PropellerAnimationType::WithHorizontalRocket;
    case SpecialComboPieceType::PropellerWithVerticalRocket: return PropellerAnimationType::WithVerticalRocket;
    // Other combos, PropellerWithColorBlaster among them, are logged as errors and get the
    // animation of a single propeller.
    default:
      Log::Error("Unmapped SpecialComboPieceType in GetPropellerAnimationTypeFromSpecialComboType with value : {}",
                 ToStringFast(type));
      return PropellerAnimationType::SinglePropeller;
  }
}

// Every entry must point to a piece, since each one is dereferenced.
int FindSpecialPieceCountInPieceList(const Pieces& pieces) {
  return static_cast<int>(
      std::count_if(pieces.begin(), pieces.end(), [](const Ref<Piece>& piece) { return piece->IsSpecial; }));
}

DamageType GetNearbyDamageTypeFromPieceType(PieceType pieceType) {
  switch (pieceType) {
    case PieceType::Green: return DamageType::NearbyGreen;
    case PieceType::Yellow: return DamageType::NearbyYellow;
    case PieceType::Blue: return DamageType::NearbyBlue;
    case PieceType::Red: return DamageType::NearbyRed;
    case PieceType::Purple: return DamageType::NearbyPurple;
    // Coins have no colour, so they do the general nearby damage.
    case PieceType::CoinPiece: return DamageType::Nearby;
    default: return DamageType::None;
  }
}

// Reverses the function above for the five colours only. DamageType::Nearby gives None and does
// not lead back to CoinPiece.
PieceType GetNearbyPieceTypeFromDamageType(DamageType damageType) {
  switch (damageType) {
    case DamageType::NearbyGreen: return PieceType::Green;
    case DamageType::NearbyYellow: return PieceType::Yellow;
    case DamageType::NearbyBlue: return PieceType::Blue;
    case DamageType::NearbyRed: return PieceType::Red;
    case DamageType::NearbyPurple: return PieceType::Purple;
    default: return PieceType::None;
  }
}

bool NearbyDamageFromAll(const BoardCell& boardCell) {
  const Cell* item = boardCell.Cell.Get();
  // An empty cell, or an item without ItemMeta, gives false.
  return item && item->ItemMeta && LiesWithin(DamageType::Nearby, item->ItemMeta->acceptableDamageType);
}

}  // namespace Game::Common::BoardUtils
