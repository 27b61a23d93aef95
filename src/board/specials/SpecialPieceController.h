#pragma once
#include <vector>

#include "board/specials/BoardCellExplosionMeta.h"

// What a special piece does when it is fired; nothing as yet.
class SpecialPieceController {
 public:
  virtual ~SpecialPieceController() = default;

  // The cells that it would hit from there.
  virtual std::vector<BoardCellExplosionMeta> GetBoardCellExplosionMetas(Vec2Int /*location*/) { return {}; }

  // How many special pieces have gone off in a sequence that sets off many.
  static inline int ActivatedCellCount = 0;
  static void IncreaseActivatedCellCount() { ++ActivatedCellCount; }
  static void ResetStaticVariables() { ResetActivatedCellCount(); }
  static void ResetActivatedCellCount() { ActivatedCellCount = 0; }
};
