#include "board/specials/SpecialPieceController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/ItemMeta.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/play/LevelStartHook.h"
#include "board/specials/ColorBlasterController.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/StaticReset.h"

namespace {

const LevelStartHook Forget("special pieces", LevelStartHook::BeforeBoard,
                            [] { SpecialPieceController::ResetStaticVariables(); });

BoardManager& Board() { return *BoardManager::Instance(); }

}  // namespace

void SpecialPieceController::ResetStaticVariables() {
  ResetActivatedCellCount();
  ColorBlasterController::ResetUsedPieceTypes();
}

void SpecialPieceController::Activate(Vec2Int location, int turnId, int damageId) {
  const BoardCellExplosionMetas metas = GetBoardCellExplosionMetas(location);
  BoardCell& cell = *BoardUtils::TryGetBoardCellFromLocation(location);
  ControlPruneAndOccupyExplosionMetas(metas, turnId, damageId);
  cell.OccupyBoardCell(turnId);
  Board().Shift();
  OnActivate(cell, metas, damageId);
}

void SpecialPieceController::Hit(const BoardCell& boardCell, DamageType damageType, int damageId,
                                 const Action<bool>& onHit) {
  const Vec2Int location = boardCell.Location();
  Board().columnManagers[static_cast<std::size_t>(location.x)]->TakeDamage(damageType, location.y, onHit, damageId);
}

bool SpecialPieceController::HasBoardCellExplosionMetaListContainsBoardCell(
    const BoardCellExplosionMetas& boardCellExplosionMetas, const BoardCell& boardCellToCheck) {
  return std::any_of(boardCellExplosionMetas.begin(), boardCellExplosionMetas.end(),
                     [&](const BoardCellExplosionMeta& meta) { return meta.BoardCell == &boardCellToCheck; });
}

void SpecialPieceController::ControlPruneAndOccupyExplosionMetas(const BoardCellExplosionMetas& boardCellExplosionMetas,
                                                                 int turnId, int damageId) {
  for (const BoardCellExplosionMeta& meta : boardCellExplosionMetas)
    ControlPruneAndOccupyExplosionMeta(meta, turnId, damageId);
}

void SpecialPieceController::ControlPruneAndOccupyExplosionMeta(const BoardCellExplosionMeta& boardCellExplosionMeta,
                                                                int turnId, int damageId) {
  BoardCell& cell = *boardCellExplosionMeta.BoardCell;
  const Cell* item = cell.Cell.Get();
  // One type stands for all of them here.
  if (item && item->ItemMeta && item->CellMeta()->isBreakable &&
      cell.CanTakeDamage(DamageType::SpecialPieceRocketVertical, damageId, true)) {
    if (Piece* piece = cell.Piece()) piece->UpdatePieceState(PieceState::Exploding);
    if (Obstacle* obstacle = cell.Obstacle(); obstacle && obstacle->CurrentHealth == 1)
      obstacle->UpdateObstacleState(ObstacleState::Exploding);
  }
  cell.OccupyBoardCell(turnId);
}

void SpecialPieceController::HitStepByStep(BoardCell& explodingBoardCell,
                                           const BoardCellExplosionMetas& boardCellExplosionMetas,
                                           DamageType damageType, int damageId,
                                           const std::function<float(int step)>& delayOf,
                                           const Action<BoardCells>& onAllHit) {
  struct Firing {
    BoardCellExplosionMetas Metas;
    std::size_t Completed = 0;
    BoardCells Destroyed;
  };
  const auto firing = std::make_shared<Firing>(Firing{boardCellExplosionMetas, 0, {}});
  BoardCell* center = &explodingBoardCell;
  for (const BoardCellExplosionMeta& meta : boardCellExplosionMetas) {
    const auto onHit = [center, firing, onAllHit, cell = meta.BoardCell](bool isDestroyed) {
      if (isDestroyed) firing->Destroyed.push_back(cell);
      if (++firing->Completed != firing->Metas.size()) return;
      onAllHit(firing->Destroyed);
      FinishAllExplosionTween(*center, firing->Metas, 0);
    };
    const auto hit = [center, onHit, damageType, damageId, cell = meta.BoardCell] {
      Hit(*cell, damageType, damageId, Action<bool>(center, onHit));
    };
    Game::Common::Utils::DelayedCall(delayOf(meta.ExplosionIndex), Action<>(center, hit), LevelManager::LevelUniqueId,
                                     false);
  }
}

void SpecialPieceController::FinishAllExplosionTween(BoardCell& explodingBoardCell,
                                                     const BoardCellExplosionMetas& boardCellExplosionMetas,
                                                     float delayToInvoke) {
  const auto release = [center = &explodingBoardCell, metas = boardCellExplosionMetas] {
    for (const BoardCellExplosionMeta& meta : metas) {
      meta.BoardCell->FreeBoardCell();
      meta.BoardCell->SetBoardCellLinkable(true);
    }
    center->FreeBoardCell();
    Board().Shift();
  };
  if (delayToInvoke <= 0) return release();
  Game::Common::Utils::DelayedCall(delayToInvoke, Action<>(&explodingBoardCell, release), LevelManager::LevelUniqueId);
}

void SpecialPieceController::FinishAllExplosionTweenForColorBlaster(BoardCell& explodingBoardCell,
                                                                    const BoardCells& boardCellsMerged,
                                                                    const BoardCells& boardCellsToExplode, int damageId,
                                                                    bool fromRainbowBlasterWithBasicPiece) {
  BoardCell* center = &explodingBoardCell;
  for (const auto& cell : boardCellsToExplode) cell->FreeBoardCell();
  if (!boardCellsMerged.empty() && !fromRainbowBlasterWithBasicPiece) {
    if (Piece* piece = center->Piece()) piece->UpdatePieceState(PieceState::Exploding);
    const auto onHit = [center] {
      center->FreeBoardCell();
      Board().Shift();
    };
    return Hit(*center, DamageType::SpecialPieceColorBlaster, damageId, Action<bool>(center, onHit));
  }

  ColorBlasterController::DealSideDamage(*center, damageId);
  if (fromRainbowBlasterWithBasicPiece) {
    if (Piece* piece = center->Piece()) {
      piece->UpdatePieceState(PieceState::Exploding);
      piece->SetHealth(0, false);
    }
    center->SetIsTargetedFromColorBlaster(false);
  }
  center->FreeBoardCell();
  Board().Shift();
}

void SpecialPieceController::ShakeBoard() {
  if (Board().boardCamera) ScreenShaker::ScreenShakeLow(*Board().boardCamera);
}

static const StaticReset specialPieceReset(&SpecialPieceController::ResetStaticVariables);
