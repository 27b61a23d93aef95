/*
 * Runs the shared life of a special piece's effect: reserve cells, hit them over time, release
 * them. Activate asks the subclass for its cells, occupies them and the centre under the turn id,
 * and calls OnActivate. Subclasses usually pass on to helpers here that schedule the hits, count
 * their completions and free the cells. Each occupation has to be matched by a release with the
 * same turn id, followed by a shift so that the board can fill the gaps.
 */
#include "board/specials/SpecialPieceController.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/DamageType.h"
#include "board/items/ItemMeta.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/play/LevelStartHook.h"
#include "board/specials/ColorBlasterController.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/combos/ColorBlasterWithColorBlasterController.h"
#include "board/specials/combos/ComboColorBlasterController.h"
#include "foundation/managers/StaticReset.h"

using namespace SpecialsUtils;

namespace {

const LevelStartHook ResetSpecialPieces("special pieces", LevelStartHook::BeforeBoard,
                                        [] { SpecialPieceController::ResetStaticVariables(); });
const StaticReset specialPieceReset(&SpecialPieceController::ResetStaticVariables);

}  // namespace

// Clears what outlives a single activation, both before the board of a level is set up and on a
// static reset. New static state of a special piece has to be cleared here too, or it leaks into
// the next level.
void SpecialPieceController::ResetStaticVariables() {
  ResetActivatedCellCount();
  ColorBlasterController::ResetUsedPieceTypes();
  ComboColorBlasterController::ForgetChosenColor();
  ColorBlasterWithColorBlasterController::ResetColorBlasterWithColorBlasterStaticProperties();
}

void SpecialPieceController::Activate(Vec2Int location, int turnId, int damageId) {
  // Collected before anything is reserved or shifted, so the list reflects the board as it was
  // when the piece fired.
  const BoardCellExplosionMetas metas = GetBoardCellExplosionMetas(location);
  BoardCell& cell = *BoardUtils::TryGetBoardCellFromLocation(location);
  ControlPruneAndOccupyExplosionMetas(metas, turnId, damageId);
  // This is the centre's own reservation, matched by the separate release of the centre at the
  // end. A vertical rocket also lists its own cell, so that cell is occupied twice and freed
  // twice.
  cell.OccupyBoardCell(turnId);
  // Has to come after the reservations, since the shift must not move items out of cells that are
  // about to be hit.
  Board().Shift();
  OnActivate(cell, metas, turnId, damageId);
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
                                                                int turnId, int damageId, DamageType damageType) {
  BoardCell& cell = *boardCellExplosionMeta.BoardCell;
  const Cell* item = cell.Cell.Get();
  // An item that would not take the damage keeps its state, but its cell is reserved below all the
  // same, as is an empty cell.
  if (item && item->ItemMeta && item->CellMeta()->isBreakable && cell.CanTakeDamage(damageType, damageId, true)) {
    if (Piece* piece = cell.Piece()) piece->UpdatePieceState(PieceState::Exploding);
    // Only an obstacle on its last health point is marked. One with 2 left survives this hit and
    // must stay in its normal state.
    if (Obstacle* obstacle = cell.Obstacle(); obstacle && obstacle->CurrentHealth == 1)
      obstacle->UpdateObstacleState(ObstacleState::Exploding);
  }
  cell.OccupyBoardCell(turnId);
}

void SpecialPieceController::ScheduleHits(const BoardCellExplosionMetas& boardCellExplosionMetas, DamageType damageType,
                                          int turnId, int damageId, const StepDelay& delayOf,
                                          const Action<BoardCells>& onAllHit) {
  // With no hit to count down, the callback would otherwise never run and the cells would stay
  // reserved.
  if (boardCellExplosionMetas.empty()) return onAllHit({});
  // Shared by the callbacks of this one activation, so overlapping activations of the same
  // controller keep separate counts.
  struct Progress {
    std::size_t Pending;
    BoardCells Destroyed;
  };
  const auto progress = std::make_shared<Progress>(Progress{boardCellExplosionMetas.size(), {}});
  for (const BoardCellExplosionMeta& meta : boardCellExplosionMetas) {
    BoardCell* cell = meta.BoardCell.Get();
    // Each hit must report exactly once. With three cells reporting true, false and true, Pending
    // goes 3, 2, 1, 0 and the third report passes on two destroyed cells. A report that never
    // comes would keep the count above zero.
    const Action<bool> onHit(cell, [progress, onAllHit, cell](bool isDestroyed) {
      if (isDestroyed) progress->Destroyed.emplace_back(cell);
      if (--progress->Pending == 0) onAllHit(progress->Destroyed);
    });
    CallLater(delayOf(meta.ExplosionIndex), cell, [=] { cell->Hit(damageType, turnId, damageId, onHit); });
  }
}

void SpecialPieceController::HitStepByStep(BoardCell& explodingBoardCell,
                                           const BoardCellExplosionMetas& boardCellExplosionMetas,
                                           DamageType damageType, int turnId, int damageId, const StepDelay& delayOf,
                                           const Action<BoardCells>& onAllHit) {
  // The list is copied because the hits end long after the caller's list may be gone. The callback
  // runs first, while the cells are still reserved, and the delay of 0 then releases them in the
  // same call.
  const auto finish = [&explodingBoardCell, boardCellExplosionMetas, turnId, onAllHit](const BoardCells& destroyed) {
    onAllHit(destroyed);
    FinishAllExplosionTween(explodingBoardCell, boardCellExplosionMetas, turnId, 0);
  };
  ScheduleHits(boardCellExplosionMetas, damageType, turnId, damageId, delayOf, {&explodingBoardCell, finish});
}

float SpecialPieceController::RocketStepDelay(int step) {
  return Timings().rocketDamageDelayPerCell * static_cast<float>(step);
}

SpecialPieceController::StepDelay SpecialPieceController::StepDelayFromTable(const std::vector<float>& delays) {
  // The table is copied into the function, so it may outlive the caller's. With the delays 0, 0.1
  // and 0.25, step 1 gives 0.1 and step 5 gives 0.25; an empty table gives 0. A negative step
  // turns into a huge index and so also takes the last entry.
  return [delays](int step) {
    return delays.empty() ? 0 : delays[std::min(static_cast<std::size_t>(step), delays.size() - 1)];
  };
}

void SpecialPieceController::FinishAllExplosionTween(BoardCell& explodingBoardCell,
                                                     const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                                                     float delayToInvoke) {
  const auto release = [center = &explodingBoardCell, metas = boardCellExplosionMetas, turnId] {
    // Undoes the reservations of Activate one for one: a release per listed cell and one more for
    // the centre. The single shift comes last, when all of them are free.
    for (const BoardCellExplosionMeta& meta : metas) {
      meta.BoardCell->FreeBoardCellForTurn(turnId);
      meta.BoardCell->SetBoardCellLinkable(true);
    }
    center->FreeBoardCellForTurn(turnId);
    Board().Shift();
  };
  if (delayToInvoke <= 0) return release();
  CallLaterOrAtLevelEnd(delayToInvoke, &explodingBoardCell, release);
}

// Ends a color blaster in one of two ways. A merge with other pieces, unless it is a rainbow
// blaster with a basic piece, hits the centre and releases it when that hit completes. Otherwise
// the centre deals side damage and is released at once.
void SpecialPieceController::FinishAllExplosionTweenForColorBlaster(BoardCell& explodingBoardCell,
                                                                    const BoardCells& boardCellsMerged,
                                                                    const BoardCells& boardCellsToExplode, int turnId,
                                                                    int damageId,
                                                                    bool fromRainbowBlasterWithBasicPiece) {
  BoardCell* center = &explodingBoardCell;
  for (const auto& cell : boardCellsToExplode) cell->FreeBoardCellForTurn(turnId);
  if (!boardCellsMerged.empty() && !fromRainbowBlasterWithBasicPiece) {
    if (Piece* piece = center->Piece()) piece->UpdatePieceState(PieceState::Exploding);
    // The centre stays reserved and flagged until its hit is done, so nothing falls into it
    // meanwhile.
    const auto onHit = [center, turnId] {
      center->SetIsComboCbExplodingBoardCell(false);
      center->FreeBoardCellForTurn(turnId);
      Board().Shift();
    };
    return center->Hit(DamageType::SpecialPieceColorBlaster, turnId, damageId, Action<bool>(center, onHit));
  }

  ColorBlasterController::DealSideDamage(*center, turnId, damageId);
  // Here the centre gets no hit of its own, so its piece is marked and its health set to 0
  // directly, and the flags that the other path clears after the hit are cleared here.
  if (fromRainbowBlasterWithBasicPiece) {
    if (Piece* piece = center->Piece()) {
      piece->UpdatePieceState(PieceState::Exploding);
      piece->SetHealth(0, false);
    }
    center->SetIsTargetedFromColorBlaster(false);
    center->SetIsComboCbExplodingBoardCell(false);
  }
  center->FreeBoardCellForTurn(turnId);
  Board().Shift();
}
