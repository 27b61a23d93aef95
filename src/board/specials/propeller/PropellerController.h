/*
 * Answers an activation through two overrides, one naming the cells to hit and one reacting to the
 * exploding cell, and takes landings through static functions, which need no controller instance
 * because the cell, type and ids are handed to them.
 */
#pragma once
#include "board/specials/SpecialPieceController.h"
#include "board/specials/propeller/PropellerAnimationType.h"
#include "foundation/enums/ItemTypes.h"

// The take-off of a propeller that fires alone, and the landing of every projectile.
class PropellerController : public SpecialPieceController {
 public:
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;  // the take-off hits

  // The cell is taken by reference, so the caller must have a real one even if the targeted piece
  // is gone.
  static void OperateProjectileTargetReached(BoardCell& cell, PropellerAnimationType type, bool converted, int turnId,
                                             int damageId);
  static PieceType GetCorrespondingPieceTypeFromPropellerAnimationType(PropellerAnimationType type);

 protected:
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                  int damageId) override;

 private:
  static void FireCargo(BoardCell& cell, PropellerAnimationType type, int turnId, int damageId);
  static void OperateProjectileLandingDamaging(BoardCell& cell, const BoardCellExplosionMetas& metas, int turnId,
                                               int damageId, bool isMultiplePropellerAction);
};
