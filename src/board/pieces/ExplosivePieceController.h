#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "board/specials/BoardCellExplosionMeta.h"

// The blast of an explosive piece.
class ExplosivePieceController {
 public:
  // A damage id of -1 takes a new one.
  static void Activate(Vec2Int location, int turnId, int damageId);
  static void ControlPruneAndOccupyExplosionMetas(const std::vector<BoardCellExplosionMeta>& explosionMetas, int turnId,
                                                  int damageId);
  static void OnActivate(BoardCell& explodingBoardCell, const std::vector<BoardCellExplosionMeta>& explosionMetas,
                         int damageId);
  static void FinishAllExplosionTween(BoardCell& explodingBoardCell,
                                      const std::vector<BoardCellExplosionMeta>& explosionMetas, float delay);
};
