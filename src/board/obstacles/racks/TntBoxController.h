#pragma once
#include "board/grid/BoardCell.h"
#include "board/specials/BoardCellExplosionMeta.h"

// Runs the blast of a TNT box: every other cell of the board is hit once, the nearest ones first.
class TntBoxController {
 public:
  // `location` is the lower left cell of the box. A damage id of -1 takes a new one.
  static void Activate(Vec2Int location, int turnId, int damageId);
  static BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location);

 private:
  static void OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& metas, int damageId, int turnId);
  static void SendWave(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& metas, int damageId, int turnId);
  static void FinishAllExplosionTween(BoardCell& explodingBoardCell, const BoardCellExplosionMetas& metas, int turnId);
};
