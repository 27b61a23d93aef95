#pragma once
#include "board/specials/SpecialPieceController.h"

// A propeller flies to what is wanted most. It does not fly yet: it is gone at once.
class PropellerController : public SpecialPieceController {
 public:
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int) override { return {}; }

 protected:
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                  int damageId) override;
};
