#pragma once
#include <vector>

#include "foundation/Names.h"

class BoardCell;

// A cell that an explosion reaches.
struct BoardCellExplosionMeta {
  Ref<::BoardCell> BoardCell;
  int ExplosionIndex = 0;  // how many steps after the nearest ones
};

using BoardCellExplosionMetas = std::vector<BoardCellExplosionMeta>;
