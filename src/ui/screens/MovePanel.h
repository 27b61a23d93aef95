#pragma once
#include "foundation/Names.h"

// The counter of the moves; it is not on the screen yet.
class MovePanel {
 public:
  static Vec3 GetMoveCountPos() { return {}; }
};
