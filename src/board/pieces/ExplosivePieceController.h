#pragma once
#include "board/specials/SpecialPieceController.h"

// Runs the explosion of an explosive piece: a bomb of radius 1 that goes off after a delay. It has no state.
class ExplosivePieceController : public SpecialPieceController {
 public:
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;

 protected:
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                  int damageId) override;
};
