/*
 * Carries out a blast over the whole board in delayed steps. Activate reserves the cell of the
 * box, OnActivate damages the shields and schedules the wave, and SendWave hits every listed cell
 * after a delay that grows with its distance. The hits share a counter, and the last one to
 * complete releases the reservations and lets the board shift again. The turn id must stay the
 * same throughout, because cells are occupied and freed under it.
 */
#include "board/obstacles/racks/TntBoxController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/specials/SpecialPieceController.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

namespace {

constexpr DamageType BlastDamage = DamageType::SpecialPieceDoubleColorBlaster;
constexpr float WaveDelay = 0.1f;

}  // namespace

// Lists all cells outside the 2 x 2 area of the box, each with the larger of its two offsets. For
// a box at (3,3), the cell (5,4) gets 2 and (2,3) gets 1, since offsets count from the lower left
// cell.
BoardCellExplosionMetas TntBoxController::GetBoardCellExplosionMetas(Vec2Int location) {
  BoardCellExplosionMetas metas;
  for (const auto& column : BoardUtils::GetColumns())
    for (int row = 0; row < column->BoardCellCount(); ++row) {
      BoardCell& cell = column->GetBoardCell(row);
      const Vec2Int offset = cell.Location() - location;
      const bool isUnderBox = offset.x >= 0 && offset.x <= 1 && offset.y >= 0 && offset.y <= 1;
      if (!isUnderBox) metas.push_back({cell, std::max(std::abs(offset.x), std::abs(offset.y))});
    }
  return metas;
}

void TntBoxController::Activate(Vec2Int location, int turnId, int damageId) {
  BoardCell& cell = *BoardUtils::TryGetBoardCellFromLocation(location);
  // Two reservations are taken, and FinishAllExplosionTween frees two; the numbers must stay equal
  // or the cell is left occupied or freed too early.
  cell.OccupyBoardCell(turnId);
  cell.OccupyBoardCell(turnId);
  BoardManager::Instance()->Shift();
  OnActivate(cell, GetBoardCellExplosionMetas(location), damageId, turnId);
}

void TntBoxController::OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& metas, int damageId,
                                  int turnId) {
  // All hits of the blast share one id, so an obstacle that covers several cells can recognise
  // them as the same damage.
  if (damageId == -1) damageId = ++Level::DamageID;
  // Shields take their damage at once, before the wave has started.
  for (const BoardCellExplosionMeta& meta : metas) meta.BoardCell->TakeDamageToShield(BlastDamage, -1);
  // The list is copied into the callback, since the caller's list is gone by the time the wave
  // starts.
  const auto sendWave = [&explodingBoardCell, metas, damageId, turnId] {
    SendWave(explodingBoardCell, metas, damageId, turnId);
  };
  Game::Common::Utils::DelayedCall(WaveDelay, {&explodingBoardCell, sendWave}, LevelManager::LevelUniqueId, false);
}

void TntBoxController::SendWave(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& metas, int damageId,
                                int turnId) {
  AudioManager::Play(Game::Audio::AudioEnum::Bomb);
  if (const auto& camera = BoardManager::Instance()->boardCamera) ScreenShaker::ScreenShakeHigh(*camera);
  HapticManager::PlayEmphasisHaptic(0.64f, 0.42f, 2, 1);
  // With no cells to hit, no completion would ever arrive to free the cell of the box.
  if (metas.empty()) return FinishAllExplosionTween(explodingBoardCell, metas, turnId);

  // The callback is copied for every hit, so the counter lives behind a shared pointer and all
  // copies add to the same number.
  const auto countHit = [&explodingBoardCell, metas, turnId, completed = std::make_shared<std::size_t>(0)] {
    if (++*completed == metas.size()) FinishAllExplosionTween(explodingBoardCell, metas, turnId);
  };
  const Action<bool> onHit(&explodingBoardCell, countHit);
  const float delayPerCell = ConstantsManager::ParticleConstants().tntPerBoardCellDelayMultiplier;
  for (const BoardCellExplosionMeta& meta : metas) {
    const auto hit = [meta, onHit, damageId, turnId] {
      // The cell is prepared and occupied before the shift and the hit, and stays reserved until
      // the last hit of the blast has completed.
      SpecialPieceController::ControlPruneAndOccupyExplosionMeta(meta, turnId, damageId, BlastDamage);
      BoardManager::Instance()->Shift();
      meta.BoardCell->Hit(BlastDamage, turnId, damageId, onHit);
    };
    // The delay follows the straight-line distance: a cell 3 columns and 4 rows away waits 5 times
    // the delay per cell.
    const float distance = Engine::Distance(Vec2(meta.BoardCell->Location()), Vec2(explodingBoardCell.Location()));
    Game::Common::Utils::DelayedCall(distance * delayPerCell, {&explodingBoardCell, hit}, LevelManager::LevelUniqueId,
                                     false);
  }
}

void TntBoxController::FinishAllExplosionTween(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& metas,
                                               int turnId) {
  for (const BoardCellExplosionMeta& meta : metas) meta.BoardCell->FreeBoardCellForTurn(turnId);
  explodingBoardCell.FreeBoardCellForTurn(turnId);
  explodingBoardCell.FreeBoardCellForTurn(turnId);
  BoardManager::Instance()->Shift();
}
