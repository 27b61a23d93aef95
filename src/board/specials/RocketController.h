#pragma once
#include "board/specials/SpecialPieceController.h"

// The base of both rockets, which clear a line outward from their cell.
class RocketController : public SpecialPieceController {
 protected:
  // A rocket that hits nothing still holds its cell for the given duration.
  static void Fire(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                   int damageId, Game::Enum::PieceType pieceType, DamageType damageType, float durationWithoutHits);
};

class RocketHorizontalController : public RocketController {
 public:
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;

 protected:
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                  int damageId) override;
};

class RocketVerticalController : public RocketController {
 public:
  // Includes the rocket's own cell with step -1, so that cell is reserved once more.
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;

 protected:
  void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& boardCellExplosionMetas, int turnId,
                  int damageId) override;
};
