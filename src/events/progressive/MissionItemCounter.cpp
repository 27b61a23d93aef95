/*
 * Translates board signals into progress of the current Mission. The constructor subscribes one
 * handler to each signal; a handler does nothing unless IsCounting holds, then compares the item
 * or damage with the mission and raises OnCounted with a position, an item id and an amount.
 * FinishingBonus is separate from the signals: it works out what the moves and special pieces left
 * at the end are worth.
 */
#include "events/progressive/MissionItemCounter.h"

#include <algorithm>

#include "board/grid/BoardCell.h"
#include "board/grid/BoardScans.h"
#include "board/grid/LinkRules.h"
#include "board/items/DamageType.h"
#include "board/items/ItemUtils.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"

namespace {

constexpr int PropellerItemId = static_cast<int>(PieceType::Propeller);
constexpr int VerticalRocketItemId = static_cast<int>(PieceType::RocketVertical);
constexpr int HorizontalRocketItemId = static_cast<int>(PieceType::RocketHorizontal);

// The mission about this special piece within the class whose propeller mission is given. Each class lists propeller,
// rocket, bomb and colour blaster in this order.
std::optional<EventMissionType> MissionAbout(int itemId, EventMissionType propellerMission) {
  // Works only while the four missions of a class have consecutive values in this order. From
  // CreatePropeller, for example, an offset of 2 gives the bomb mission of that class.
  const auto at = [=](int offset) {
    return static_cast<EventMissionType>(static_cast<int>(propellerMission) + offset);
  };
  if (itemId == PropellerItemId) return at(0);
  if (itemId == VerticalRocketItemId || itemId == HorizontalRocketItemId) return at(1);
  if (itemId == static_cast<int>(PieceType::Bomb)) return at(2);
  if (BoardUtils::IsItemIdColorBlaster(itemId)) return at(3);
  return {};
}

}  // namespace

MissionItemCounter::MissionItemCounter() {
  Signals::Get<LinkFinishedWithBasicPieces>().AddListener(this, &MissionItemCounter::OnLinkFinished);
  Signals::Get<ItemExploded>().AddListener(this, &MissionItemCounter::OnItemExploded);
  Signals::Get<ItemExplodedByConversion>().AddListener(this, &MissionItemCounter::OnItemConverted);
  Signals::Get<SpecialPieceCreated>().AddListener(this, &MissionItemCounter::OnSpecialPieceCreated);
  Signals::Get<SpecialPieceDestroyedCell>().AddListener(this, &MissionItemCounter::OnCellsDestroyed);
}

// Handlers must ask this before they use *Mission. An unset mission would also equal the empty
// result that MissionAbout gives for an ordinary piece.
bool MissionItemCounter::IsCounting() const { return Mission && BoardManager::Instance()->IsActive; }

// Compares the item id directly with the mission's number, so the colour missions must keep the
// same values as the ids of their basic pieces.
bool MissionItemCounter::IsMissionColor(int itemId) const {
  return BoardUtils::IsBasicPiece(itemId) && itemId == static_cast<int>(*Mission);
}

void MissionItemCounter::OnLinkFinished(int itemId, Vec3 position, int count, const std::vector<Vec2Int>&) {
  if (IsCounting() && IsMissionColor(itemId)) OnCounted.Raise(position, itemId, count, false);
}

// The branches exclude each other, so one explosion raises OnCounted at most once. A piece of the
// mission's colour counts here only if a rocket or a super power destroyed it. Both rocket
// directions serve the same mission, and a used horizontal rocket is reported under the vertical
// id.
void MissionItemCounter::OnItemExploded(int itemId, int, DamageType damageType, Vec3 position) {
  if (!IsCounting()) return;
  const bool isByRocket = LiesWithin(damageType, DamageType::SpecialPieceRocket);
  if (IsMissionColor(itemId) && (isByRocket || LiesWithin(damageType, DamageType::SuperPower)))
    OnCounted.Raise(position, itemId, 1, false);
  else if (Mission == EventMissionType::DestroyWithRocket && isByRocket && !Game::Common::Utils::IsItemIdShield(itemId))
    OnCounted.Raise(position, HorizontalRocketItemId, 1, true);
  else if (Mission == MissionAbout(itemId, EventMissionType::UsePropeller))
    OnCounted.Raise(position, itemId == HorizontalRocketItemId ? VerticalRocketItemId : itemId, 1, false);
}

void MissionItemCounter::OnItemConverted(int itemId, DamageType damageType, Vec3 position) {
  // A piece that gives way to a start booster has no damage type, and was counted just before as exploded.
  if (!IsCounting() || damageType == DamageType::None) return;
  const bool isByBlaster =
      damageType == DamageType::SpecialPieceColorBlaster || damageType == DamageType::SpecialPieceDoubleColorBlaster;
  // For a colour mission any damage type that got past the check above will do; the other two
  // missions depend on which special piece caused the conversion.
  if (IsMissionColor(itemId)) {
    OnCounted.Raise(position, itemId, 1, false);
  } else if (Mission == EventMissionType::DestroyWithColorBlaster && isByBlaster &&
             Game::Common::Utils::IsItemIdPiece(itemId)) {
    // The reported id is that of the blaster belonging to the converted piece's colour, not of the
    // piece itself.
    const PieceType blaster = BoardUtils::GetColorBlastOfGivenPieceType(static_cast<PieceType>(itemId));
    OnCounted.Raise(position, static_cast<int>(blaster), 1, false);
  } else if (Mission == EventMissionType::DestroyWithPropeller && damageType == DamageType::SpecialPiecePropeller) {
    OnCounted.Raise(position, PropellerItemId, 1, false);
  }
}

void MissionItemCounter::OnSpecialPieceCreated(PieceType pieceType, const Ref<Piece>& piece) {
  const int itemId = static_cast<int>(pieceType);
  if (!IsCounting() || Mission != MissionAbout(itemId, EventMissionType::CreatePropeller)) return;
  // Rockets of either direction are reported under the horizontal id, and only they set the last
  // argument.
  const bool isRocket = Mission == EventMissionType::CreateRocket;
  OnCounted.Raise(piece->GetTransform().Position(), isRocket ? HorizontalRocketItemId : itemId, 1, isRocket);
}

void MissionItemCounter::OnCellsDestroyed(int specialPieceId, Vec3 position, const std::vector<Ref<BoardCell>>& cells) {
  if (!IsCounting()) return;
  const bool isColor = ClassOfMission(*Mission) == MissionClass::DestroyColor;
  if (!isColor && Mission != MissionAbout(specialPieceId, EventMissionType::DestroyWithPropeller)) return;
  // A colour mission counts the cells whose piece has its colour, whichever special piece hit
  // them. Otherwise the special piece must be the mission's own, and each cell that is not null
  // counts, even without a piece. Of 6 existing cells with 2 matching pieces, the first gives 2
  // and the second 6.
  const auto count = std::ranges::count_if(cells, [&](const Ref<BoardCell>& cell) {
    return isColor ? cell->Piece() && IsMissionColor(cell->Piece()->ItemId()) : !cell->CellIsNull();
  });
  if (count > 0)
    OnCounted.Raise(position, isColor ? static_cast<int>(*Mission) : specialPieceId, static_cast<int>(count), false);
}

// Needs a mission but not an active board. With 4 moves left and 3 special pieces on the board, a
// Create mission multiplies its reward by 4, while the other known classes multiply theirs by 7.
int MissionItemCounter::FinishingBonus() const {
  if (!Mission) return 0;
  const int moves = BoardManager::Instance()->MoveLeftCountOnMissionCompleted;
  const int movesAndSpecials = moves + BoardUtils::GetAllSpecialPieceCountInBoard();
  switch (ClassOfMission(*Mission)) {
    case MissionClass::DestroyColor: return RemoteConfigs::MoveBasicPieceProgressionReward * movesAndSpecials;
    case MissionClass::Create: return RemoteConfigs::MoveSpecialPieceProgressionReward * moves;
    case MissionClass::Use: return RemoteConfigs::MoveSpecialPieceProgressionReward * movesAndSpecials;
    case MissionClass::DestroyWith: return RemoteConfigs::MoveBreakWithSpecialReward * movesAndSpecials;
    case MissionClass::Other: break;
  }
  return 0;
}
