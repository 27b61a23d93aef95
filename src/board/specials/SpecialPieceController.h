#pragma once
#include <vector>

#include "board/specials/BoardCellExplosionMeta.h"

// What a special piece does when it is fired; nothing as yet.
class SpecialPieceController {
 public:
  virtual ~SpecialPieceController() = default;

  // The cells that it would hit from there.
  virtual std::vector<BoardCellExplosionMeta> GetBoardCellExplosionMetas(Vec2Int /*location*/) { return {}; }

  // How many cells the effects of the present action have set off.
  static void IncreaseActivatedCellCount() {}
};
