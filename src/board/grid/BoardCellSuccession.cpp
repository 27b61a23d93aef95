// Replaces an item with another one while actions on its cell are still running.
#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/MetaManager.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "foundation/signals/BoardSignals.h"

// A large item that leaves a cage needs its other cells empty.
bool BoardCell::HasRoomForSuccessor(Vec2Int size) const {
  const BoardCells others = BoardUtils::GetOtherBoarCellsForGivenSize(*this, size);
  // Cells beyond the board are missing from the list, so the count gives them away: a 2x2 item
  // needs 2 * 2 - 1 = 3 others. A 1x1 item needs none and has room everywhere.
  const bool hasRoom =
      std::ssize(others) == size.x * size.y - 1 && std::ranges::none_of(others, [](const auto& cell) {
        return cell->Cell || cell->IsTargetedFromCell || !cell->IsActive() || BoardUtils::IsBoardCellExtra(*cell);
      });
  if (!hasRoom) Log::Warning("There is no room for a large item at ({}, {})", Location().x, Location().y);
  return hasRoom;
}

// Freeing one cell of a large item frees all of them, so each must also carry the reservations made on the others.
void BoardCell::ShareReservationsOfBigItem() {
  // The counts are read from all cells before any is raised, or reservations just handed over
  // would be handed on again. One is taken off for the item itself. With counts of 3 and 1 the
  // first cell has 2 to share and the second 0, and both end at 3.
  BoardCells cells = OtherCellsOfItem();
  cells.emplace_back(this);
  std::vector<std::pair<Ref<BoardCell>, int>> reservations;
  for (const auto& cell : cells) reservations.emplace_back(cell, cell->OccupiedCount - 1);
  for (const auto& [reserved, count] : reservations)
    for (const auto& cell : cells)
      for (int i = 0; i < count && cell != reserved; ++i) cell->OccupyBoardCell(-1, true);
}

// Takes the old item out and returns a count that already includes the place of its successor. An
// item with one running action gives 2, which fits the new item too; an empty cell with one action
// holds 1, so one is added.
BoardCell::Reservations BoardCell::RemoveItemKeepingReservations() {
  Reservations reservations{OccupiedCount, std::exchange(_turnIds, {})};
  if (::Cell* old = Cell.Get()) {
    // The saved actions must not hold up the freeing, so only the item's own share is left in the
    // count.
    OccupiedCount = 1;
    // The cell is never free in between, so no piece is pulled through a teleport.
    FreeBoardCell(false);
    ReturnItemToPool(*old);
  } else {
    ++reservations.OccupiedCount;
  }
  // Lets the successor take a cell with no reservations; the saved ones come back afterwards.
  OccupiedCount = 0;
  return reservations;
}

// Must run after the successor is initialized: the saved count replaces the one set by then, and
// the sharing looks at the new item's size.
void BoardCell::RestoreReservations(Reservations reservations) {
  if (reservations.OccupiedCount != 0) OccupiedCount = reservations.OccupiedCount;
  _turnIds = std::move(reservations.TurnIds);
  if (Cell && Cell->IsBigItem()) ShareReservationsOfBigItem();
}

::Piece* BoardCell::MakePiece(PieceType pieceType, const ItemDamageParams& itemDamageParams,
                              const Successor& successor) {
  // Everything that can fail is checked before the old item is removed, so on a null result the
  // cell is unchanged.
  const Shared<PieceMeta> meta = MetaManager::TryGetPieceMeta(pieceType);
  if (!meta) {
    Log::Error("There is no piece {} to be made", static_cast<int>(pieceType));
    return nullptr;
  }
  if (!HasRoomForSuccessor(meta->size)) return nullptr;
  // Read while the old piece is still in the cell, so that the new one keeps heading for the same
  // target.
  const Ref<BoardCell> target = IsPiece() && Piece()->TargetBoardCell ? Piece()->TargetBoardCell : this;
  Reservations reservations = RemoveItemKeepingReservations();

  ::Piece& piece = PoolManager::GetPiece(*meta);
  piece.Initialize(meta, *this, false, successor.Health);
  if (!successor.IsOldCellSpineControllerNull)
    piece.ForceSetCurrentSpineAnimation(successor.SpineAnimCurrentFrame, successor.SpinePlayAnimation);
  if (successor.IsCalledFromCellSpawner) piece.PlayVisualSetFreeScaleAnimation();
  // Records the hit that brought the piece out, so that the same hit does not harm it as well.
  piece.AddDamageIdToDamageIds(itemDamageParams.DamageId);
  piece.SetTargetBoardCell(*target);

  RestoreReservations(std::move(reservations));
  // The new piece may already stand at the lowest place, so the check cannot wait for it to move.
  CheckForMissionObjectBottomPlacement();
  if (successor.IsCalledFromCellSpawner) Signals::Get<CarriedItemFreed>().Dispatch(static_cast<int>(pieceType), this);
  return &piece;
}

::Obstacle* BoardCell::MakeObstacle(ObstacleType obstacleType, const ItemDamageParams& itemDamageParams,
                                    const Successor& successor) {
  // Follows the same order as MakePiece, with the checks ahead of the removal, but an obstacle has
  // no target cell to take over and no escape at the bottom.
  const Shared<ObstacleMeta> meta = MetaManager::TryGetObstacleMeta(obstacleType);
  if (!meta) {
    Log::Error("There is no obstacle {} to be made", static_cast<int>(obstacleType));
    return nullptr;
  }
  if (!HasRoomForSuccessor(meta->size)) return nullptr;
  Reservations reservations = RemoveItemKeepingReservations();

  ::Obstacle& obstacle = PoolManager::GetObstacle(*meta);
  obstacle.Initialize(meta, *this, false, successor.Health);
  if (!successor.IsOldCellSpineControllerNull)
    obstacle.ForceSetCurrentSpineAnimation(successor.SpineAnimCurrentFrame, successor.SpinePlayAnimation);
  obstacle.PlayVisualSetFreeScaleAnimation();
  obstacle.AddDamageIdToDamageIds(itemDamageParams.DamageId);

  RestoreReservations(std::move(reservations));
  if (successor.IsCalledFromCellSpawner)
    Signals::Get<CarriedItemFreed>().Dispatch(static_cast<int>(obstacleType), this);
  return &obstacle;
}
