/*
 * Supplies the area and the timing of an explosion of radius 1 and leaves the hits themselves to
 * the base controller.
 */
#include "board/pieces/ExplosivePieceController.h"

#include "board/grid/BoardScans.h"
#include "board/level/Level.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "guidance/haptics/HapticManager.h"

BoardCellExplosionMetas ExplosivePieceController::GetBoardCellExplosionMetas(Vec2Int location) {
  return BoardUtils::GetBombBoardCellExplosionMetas(location, 1);
}

void ExplosivePieceController::OnActivate(BoardCell& explodingBoardCell,
                                          const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                                          int damageId) {
  HapticManager::PlayEmphasisHaptic(0.3136f, 0.42f, 2, 1);
  // With no cell to hit, the explosion is finished at once.
  if (boardCellExplosionMetas.empty()) return FinishAllExplosionTween(explodingBoardCell, {}, turnId, 0);
  // -1 asks for a new id, which all cells of this explosion then share.
  if (damageId == -1) damageId = ++Level::DamageID;
  // The delay ignores its step argument, so each step gets the same value.
  HitStepByStep(explodingBoardCell, boardCellExplosionMetas, DamageType::SpecialPieceBomb, turnId, damageId,
                [](int) { return ConstantsManager::ParticleConstants().explosivePieceExplosionDelay; });
}
