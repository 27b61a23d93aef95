#pragma once
#include "foundation/Names.h"

// Shows on the menu what was won; nothing as yet.
class MenuRewardsManager {
 public:
  static inline Rect MetaRewardBounds;  // where the star of the last level comes from, in the world
};
