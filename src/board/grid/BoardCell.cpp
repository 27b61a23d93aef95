/*
 * Keeps the link between a cell and its item together with a count of reservations. PlaceCell
 * makes the item's own, OccupyBoardCell adds one for a turn and Free gives one back; at 1 a
 * surviving item is woken, at 0 the item leaves the cell. A large item is entered in all the cells
 * it covers, and a reservation made or freed through one cell is passed on to the others. The
 * queries for empty, stable or shiftable cells read the same count.
 */
#include "board/grid/BoardCell.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardReports.h"
#include "board/items/ItemMeta.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/GenericPiece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "foundation/signals/BoardSignals.h"
#include "ui/framework/UIFrameHelper.h"

::Piece* BoardCell::Piece() const { return _kind == Kind::Piece ? static_cast<::Piece*>(Cell.Get()) : nullptr; }

::Obstacle* BoardCell::Obstacle() const {
  // The static cast relies on the cached kind, so _kind and Cell must change together, as in
  // PlaceCell and ClearCell.
  return _kind == Kind::Obstacle ? static_cast<::Obstacle*>(Cell.Get()) : nullptr;
}

bool BoardCell::IsPivotCell() const { return Cell && Cell->Location == Location(); }

bool BoardCell::AcceptsCell(const ::Cell& item, bool asAnchor) {
  const BoardCell* taken = nullptr;
  const auto look = [&](const BoardCell& cell) {
    if (!taken && cell.Cell && cell.Cell != &item) taken = &cell;
  };
  look(*this);
  if (asAnchor && item.IsBigItem())
    for (const auto& other : BoardUtils::GetBigCellOtherBoardCells(*this, &item)) look(*other);

  // A refusal is remembered until the item fits or the cell is cleared, after which a new conflict
  // is logged again.
  const auto known = std::find(_refused.begin(), _refused.end(), &item);
  if (!taken) {
    if (known != _refused.end()) _refused.erase(known);
  } else if (known == _refused.end()) {  // a falling item would report it in every frame
    _refused.emplace_back(const_cast<::Cell*>(&item));
    BoardReports::MultiplePlacement(*taken, item);
  }
  return !taken;
}

bool BoardCell::HasRoomFor(Vec2Int size) const {
  for (int x = 0; x < size.x; ++x)
    for (int y = 0; y < size.y; ++y) {
      // IsEmpty also accepts a cell whose piece is still on the move, hence the separate test of
      // Cell. A size of (2, 2) at (3, 4) looks at (3, 4), (3, 5), (4, 4) and (4, 5).
      const BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(Location() + Vec2Int(x, y), true);
      if (!cell || cell->Cell || !cell->IsEmpty()) return false;
    }
  return true;
}

void BoardCell::PlaceCell(::Cell& item) {
  // AcceptsCell lets the same item pass, so the second test keeps it from being counted twice. The
  // item's Location must be set beforehand, since it decides which cell is the anchor.
  if (!AcceptsCell(item, item.Location == Location()) || Cell) return;
  Cell = item;
  _kind = dynamic_cast<::Piece*>(&item) ? Kind::Piece : dynamic_cast<::Obstacle*>(&item) ? Kind::Obstacle : Kind::None;
  ++OccupiedCount;
  PriorityCalculationNeeded();
  if (item.IsBigItem() && IsPivotCell())
    for (const auto& other : BoardUtils::GetBigCellOtherBoardCells(*this, &item)) other->PlaceCell(item);
  CheckForTeleportingOutPoint();
}

BoardCells BoardCell::OtherCellsOfItem() const {
  if (!Cell || Cell->IsInPool || !Cell->IsBigItem()) return {};
  BoardCell* pivot = IsPivotCell() ? nullptr : BoardUtils::TryGetBoardCellFromLocation(Cell->Location, true);
  BoardCells others = BoardUtils::GetBigCellOtherBoardCells(pivot ? *pivot : *this, Cell.Get());
  // For an item with anchor A and further cells B, C and D, asked from C, the helper gives B, C
  // and D; this turns them into A, B and D.
  if (pivot) {
    std::erase(others, this);
    others.insert(others.begin(), pivot);
  }
  return others;
}

void BoardCell::OccupyBoardCell(int turnId, bool isBigCellRecursiveCall) {
  // The first reservation opens no turn. With an item present the count goes from 1 to 2, and the
  // turn is listed so that Free can close it.
  if (++OccupiedCount > 1) {
    _turnIds.push_back(turnId);
    BoardManager::Instance()->AddTurnId(turnId);
  }
  if (isBigCellRecursiveCall) return;
  for (const auto& other : OtherCellsOfItem()) other->OccupyBoardCell(turnId, true);
}

void BoardCell::Free(int turnId, bool shouldCheckTeleportOut, bool isBigCellRecursiveCall) {
  --OccupiedCount;
  // The turn is not listed if it reserved an empty cell, or if its hit has already destroyed the item.
  const auto listed = std::find(_turnIds.begin(), _turnIds.end(), turnId);
  const int releasedTurnId = listed != _turnIds.end() ? turnId : -1;
  if (listed != _turnIds.end()) _turnIds.erase(listed);
  // The other cells are freed while Cell is still set, because OtherCellsOfItem finds them through
  // the item.
  if (!isBigCellRecursiveCall)
    for (const auto& other : OtherCellsOfItem()) other->Free(turnId, shouldCheckTeleportOut, true);

  if (OccupiedCount < 0) {
    BoardReports::FreedTooOften(*this);
    OccupiedCount = 0;
  } else if (OccupiedCount == 0) {
    DropItem(isBigCellRecursiveCall);
    if (shouldCheckTeleportOut) CheckForTeleportOutOnFreeBoardCell();
    Signals::Get<BoardCellsCellIsMadeNull>().Dispatch(this);
  } else if (OccupiedCount == 1 && !isBigCellRecursiveCall) {
    WakeSurvivingItem();
  }
  // This comes last because listeners of the turn may change this cell.
  BoardManager& board = *BoardManager::Instance();
  if (board.TurnIdDict.contains(releasedTurnId)) board.RemoveTurnId(releasedTurnId);
}

// A hit does not always reach its target, so an item that was marked to explode and is still here is woken.
void BoardCell::WakeSurvivingItem() {
  if (!Cell || Cell->CurrentHealth <= 0) return;
  if (::Piece* piece = Piece(); piece && piece->PieceState == PieceState::Exploding) {
    if (piece->IsConvertedToEngagedRocket) dynamic_cast<GenericPiece&>(*piece).DisengageRocket();
    piece->UpdatePieceState(PieceState::Stationary);
  }
  if (::Obstacle* obstacle = Obstacle()) obstacle->RecoverFromMissedHit();
}

void BoardCell::DropItem(bool isBigCellRecursiveCall) {
  ::Cell* item = Cell.Get();
  const ::Piece* piece = Piece();
  // This is read before ClearCell, after which Piece() gives null. An item with health left that
  // is neither merging nor linking leaves the cell without being pooled. For a large item the
  // recursive calls skip the pool, so the outer call returns it once.
  const bool isUsedUp =
      item && (item->CurrentHealth == 0 ||
               (piece && (piece->PieceState == PieceState::Merging || piece->PieceState == PieceState::Linking)));
  ClearCell();
  PriorityCalculationNeeded();
  if (isUsedUp && !isBigCellRecursiveCall) ReturnItemToPool(*item);
}

void BoardCell::ReturnItemToPool(::Cell& item) {
  if (!item.IsInPool) PoolManager::ReturnToPool(item);
}

void BoardCell::ClearCell() {
  Cell = nullptr;
  _kind = Kind::None;
  _isCheckedBottomPlacement = false;
  _refused.clear();
}

// Empties the cell without closing turns, pooling the item or sending the signal that Free sends.
void BoardCell::FreeCellForShifting() {
  ClearCell();
  OccupiedCount = 0;
}

bool BoardCell::IsEmpty() const {
  if (!IsActive() || IsTargetedFromCell) return false;
  if (OccupiedCount == 0) return true;
  // A cell also counts as empty while its single reservation belongs to a piece that can move and
  // is not yet placed in its target cell.
  const ::Piece* piece = OccupiedCount == 1 ? Piece() : nullptr;
  return piece && piece->CanMove() && !piece->IsPlacedToTargetBoardCell();
}

bool BoardCell::IsStabilized() const {
  // An empty cell that awaits a falling piece is not stable yet.
  if (!Cell) return !IsTargetedFromCell;
  if (OccupiedCount != 1) return false;
  if (const ::Piece* piece = Piece()) return piece->PieceState == PieceState::Stationary;
  const ::Obstacle* obstacle = Obstacle();
  return obstacle && obstacle->ObstacleState == ObstacleState::Stationary;
}

bool BoardCell::CanBeShiftedDown() const {
  const ::Piece* piece = Piece();
  return piece && OccupiedCount == 1 && piece->CanMove();
}

void BoardCell::SetTargetedCell(bool isTargeted, const Item& requestingItem) {
  IsTargetedFromCell = isTargeted;
  if (requestingItem.IsBigItem())
    for (const auto& other : BoardUtils::GetBigCellOtherBoardCells(*this, &requestingItem))
      other->IsTargetedFromCell = isTargeted;
}

void BoardCell::UpdatePositionOnUILayer() {
  PositionOnUILayer = UIFrameHelper::GetWorldToUIPosition(BoardUtils::GetWorldPositionFromLocation(Location()));
}

bool BoardCell::HasAnyItemRelatedWithCompletedMission(const LevelMission& mission) const {
  // A mission counts as completed when its count is 0.
  if (!Cell || mission.count != 0) return false;
  if (!Cell->ItemMeta) {
    BoardReports::MissingMeta(*this);
    return true;
  }
  return mission.IsInTargetIds(Cell->ItemMeta->ItemId());
}
