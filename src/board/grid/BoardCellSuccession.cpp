// One item becomes another in its place, while actions there go on.
#include "board/effects/skeletons/SpineTypes.h"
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
  const bool hasRoom =
      std::ssize(others) == size.x * size.y - 1 && std::ranges::none_of(others, [](const auto& cell) {
        return cell->Cell || cell->IsTargetedFromCell || !cell->IsActive() || BoardUtils::IsBoardCellExtra(*cell);
      });
  if (!hasRoom) Log::Warning("There is no room for a large item at ({}, {})", Location().x, Location().y);
  return hasRoom;
}

// Freeing one cell of a large item frees all of them, so each must also carry the reservations made on the others.
void BoardCell::ShareReservationsOfBigItem() {
  BoardCells cells = OtherCellsOfItem();
  cells.emplace_back(this);
  std::vector<std::pair<Ref<BoardCell>, int>> reservations;
  for (const auto& cell : cells) reservations.emplace_back(cell, cell->OccupiedCount - 1);
  for (const auto& [reserved, count] : reservations)
    for (const auto& cell : cells)
      for (int i = 0; i < count && cell != reserved; ++i) cell->OccupyBoardCell(-1, true);
}

BoardCell::Standing BoardCell::MakeRoom() {
  Standing standing{OccupiedCount, CurrentTurnId, std::exchange(_turnIds, {})};
  if (::Cell* old = Cell.Get()) {
    OccupiedCount = 1;
    // Nobody may come through a teleport meanwhile: the cell does not become free.
    FreeBoardCell(false);
    ReturnItemToPool(*old);
  } else {
    ++standing.OccupiedCount;
  }
  OccupiedCount = 0;
  return standing;
}

void BoardCell::Restore(Standing standing) {
  if (standing.OccupiedCount != 0) OccupiedCount = standing.OccupiedCount;
  CurrentTurnId = standing.CurrentTurnId;
  _turnIds = std::move(standing.TurnIds);
  if (Cell && Cell->IsBigItem()) ShareReservationsOfBigItem();
}

::Piece* BoardCell::MakePiece(PieceType pieceType, const ItemDamageParams& itemDamageParams,
                              const Successor& successor) {
  const Shared<PieceMeta> meta = MetaManager::TryGetPieceMeta(pieceType);
  if (!meta) {
    Log::Error("There is no piece {} to be made", static_cast<int>(pieceType));
    return nullptr;
  }
  if (!HasRoomForSuccessor(meta->size)) return nullptr;
  const Ref<BoardCell> target = IsPiece() && Piece()->TargetBoardCell ? Piece()->TargetBoardCell : this;
  Standing standing = MakeRoom();

  ::Piece& piece = PoolManager::GetPiece(*meta);
  piece.Initialize(meta, *this, false, successor.Health);
  if (!successor.IsOldCellSpineControllerNull)
    piece.ForceSetCurrentSpineAnimation(successor.SpineAnimCurrentFrame, successor.SpinePlayAnimation);
  if (successor.IsCalledFromCellSpawner) piece.PlayVisualSetFreeScaleAnimation();
  piece.AddDamageIdToDamageIds(itemDamageParams.DamageId);
  piece.SetTargetBoardCell(*target);

  Restore(std::move(standing));
  CheckForMissionObjectBottomPlacement();
  if (successor.IsCalledFromCellSpawner) Signals::Get<CarriedItemFreed>().Dispatch(static_cast<int>(pieceType), this);
  return &piece;
}

::Obstacle* BoardCell::MakeObstacle(ObstacleType obstacleType, const ItemDamageParams& itemDamageParams,
                                    const Successor& successor) {
  const Shared<ObstacleMeta> meta = MetaManager::TryGetObstacleMeta(obstacleType);
  if (!meta) {
    Log::Error("There is no obstacle {} to be made", static_cast<int>(obstacleType));
    return nullptr;
  }
  if (!HasRoomForSuccessor(meta->size)) return nullptr;
  Standing standing = MakeRoom();

  ::Obstacle& obstacle = PoolManager::GetObstacle(*meta);
  obstacle.Initialize(meta, *this, false, successor.Health);
  if (!successor.IsOldCellSpineControllerNull)
    obstacle.ForceSetCurrentSpineAnimation(successor.SpineAnimCurrentFrame, successor.SpinePlayAnimation);
  obstacle.PlayVisualSetFreeScaleAnimation();
  obstacle.AddDamageIdToDamageIds(itemDamageParams.DamageId);

  Restore(std::move(standing));
  if (successor.IsCalledFromCellSpawner)
    Signals::Get<CarriedItemFreed>().Dispatch(static_cast<int>(obstacleType), this);
  return &obstacle;
}
