#pragma once
#include "board/specials/SpecialPieceController.h"

// A bomb hits the square around it, ring by ring.
class BombController : public SpecialPieceController {
 public:
  int GetBombRadius() const;
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;

 protected:
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                  int damageId) override;
};
