#pragma once
#include <vector>

#include "foundation/Names.h"

class BoardCell;

// A cell that an effect will hit.
struct BoardCellExplosionMeta {
  Ref<::BoardCell> BoardCell;
  int ExplosionIndex = 0;  // the step at which it is hit; the nearest cells have 0
};

using BoardCellExplosionMetas = std::vector<BoardCellExplosionMeta>;
