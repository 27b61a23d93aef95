#pragma once
#include "board/specials/SpecialPieceController.h"

// Rockets clear a line, outward from where they start.
class RocketController : public SpecialPieceController {
 protected:
  // A rocket that hits nothing still takes its time.
  static void Fire(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas, int damageId,
                   Game::Enum::PieceType pieceType, DamageType damageType, float durationWithoutHits);
};

class RocketHorizontalController : public RocketController {
 public:
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;

 protected:
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                  int damageId) override;
};

class RocketVerticalController : public RocketController {
 public:
  // Its own cell is among them, a step before the first, and so reserved once more.
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;

 protected:
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas,
                  int damageId) override;
};
