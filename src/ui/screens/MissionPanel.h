#pragma once
#include <vector>

#include "engine/objects/Component.h"
#include "foundation/Names.h"

// The missions over the board; they are not shown yet.
class MissionPanel {
 public:
  static inline std::vector<Ref<Component>> MissionItems;  // a row for each mission, in their order
  static inline float CurrentMissionAnimDelayAmount = 0;   // seconds until the last piece has arrived
};
