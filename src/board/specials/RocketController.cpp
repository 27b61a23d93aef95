/*
 * Sends a wave of damage from a rocket's cell along its row or column. Each subclass lists the
 * active cells of its line with a step, the number of cells in between, and its OnActivate hands
 * that list to the shared Fire with its own damage type. Fire plays the visual, sound and haptics,
 * then leaves the timed hits and the release of the cells to HitStepByStep.
 */
#include "board/specials/RocketController.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardLooks.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

namespace {

// Inactive cells are left out of the list but do not end the line, so a rocket carries on beyond a
// gap.
BoardCell* VisibleCellAt(int x, int y) {
  BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation({x, y});
  return cell && cell->IsActive() ? cell : nullptr;
}

}  // namespace

void RocketController::Fire(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                            int turnId, int damageId, PieceType pieceType, DamageType damageType,
                            float durationWithoutHits) {
  BoardCell* cell = &explodingBoardCell;
  BoardUtils::FireRocketAnimationParts(BoardUtils::GetWorldPositionFromLocation(cell->Location()), pieceType, false);
  const bool isOneOfMany = cell->IsFiredFromColorBlasterOrLevelEnd ||
                           BoardManager::Instance()->BoardState == BoardState::MissionCompletedPieceConversion;
  if (isOneOfMany) {
    AudioManager::PlayOnUniqueSource(Game::Audio::AudioEnum::Rocketv2, UniqueAudioSourceType::Rocket);
    // The mark counts for this shot only; left set, it would make a later rocket from this cell
    // count as one of many too.
    cell->SetIsFiredFromColorBlasterOrLevelEnd(false);
  } else {
    AudioManager::Play(Game::Audio::AudioEnum::Rocketv2);
  }
  HapticManager::PlayEmphasisHaptic(isOneOfMany ? 0.2704f : 0.36f, 0.94f, 7, 1);

  // Drawn once before any hit, so that all cells of this rocket share one damage id.
  if (damageId == -1) damageId = ++Level::DamageID;
  // Without cells HitStepByStep would release the rocket's cell at once, so this branch keeps it
  // reserved for the wait and then frees it and shifts the board.
  if (boardCellExplosionMetas.empty()) {
    const auto release = [cell, turnId] {
      cell->FreeBoardCellForTurn(turnId);
      BoardManager::Instance()->Shift();
    };
    Game::Common::Utils::DelayedCall(durationWithoutHits, Action<>(cell, release), LevelManager::LevelUniqueId, false);
    return;
  }
  HitStepByStep(explodingBoardCell, boardCellExplosionMetas, damageType, turnId, damageId, RocketStepDelay);
}

// The nearest cells come first, the left one before the right one.
BoardCellExplosionMetas RocketHorizontalController::GetBoardCellExplosionMetas(Vec2Int location) {
  // With the rocket at x = 3, cells 2 and 4 get step 0 and cells 1 and 5 get step 1, so both sides
  // are hit in pairs. If cell 2 is inactive, cell 1 still has step 1.
  BoardCellExplosionMetas left, right, metas;
  for (int x = location.x - 1; x >= 0; --x)
    if (BoardCell* cell = VisibleCellAt(x, location.y)) left.push_back({cell, location.x - x - 1});
  for (int x = location.x + 1; x < BoardUtils::GetColumnCount(); ++x)
    if (BoardCell* cell = VisibleCellAt(x, location.y)) right.push_back({cell, x - location.x - 1});
  for (std::size_t i = 0; i < std::max(left.size(), right.size()); ++i) {
    if (i < left.size()) metas.push_back(left[i]);
    if (i < right.size()) metas.push_back(right[i]);
  }
  return metas;
}

void RocketHorizontalController::OnActivate(BoardCell& explodingBoardCell,
                                            const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                                            int damageId) {
  Fire(explodingBoardCell, boardCellExplosionMetas, turnId, damageId, PieceType::RocketHorizontal,
       DamageType::SpecialPieceRocketHorizontal,
       ConstantsManager::ParticleConstants().rocketHorizontalWaitDelayPerCellOnEmptyRow *
           static_cast<float>(BoardUtils::GetColumnCount()));
}

BoardCellExplosionMetas RocketVerticalController::GetBoardCellExplosionMetas(Vec2Int location) {
  // Listed from row 0 upward, not outward, since the step alone sets the time of a hit. A rocket
  // in row 2 of five active rows gives the steps 1, 0, -1, 0, 1.
  BoardCellExplosionMetas metas;
  for (int y = 0; y < BoardUtils::GetRowCount(); ++y)
    if (BoardCell* cell = VisibleCellAt(location.x, y)) metas.push_back({cell, std::abs(y - location.y) - 1});
  return metas;
}

void RocketVerticalController::OnActivate(BoardCell& explodingBoardCell,
                                          const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                                          int damageId) {
  Fire(explodingBoardCell, boardCellExplosionMetas, turnId, damageId, PieceType::RocketVertical,
       DamageType::SpecialPieceRocketVertical,
       ConstantsManager::ParticleConstants().rocketDamageDelayPerCell * static_cast<float>(BoardUtils::GetRowCount()));
}
