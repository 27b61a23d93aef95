#pragma once
#include "engine/base/OrderedMap.h"

// How long a collected item flies to its mission, in seconds: the number there changes when it lands.
struct CellMissionAnimationConstants {
  static const Engine::OrderedMap<int, float>& CellTypeIDToMissionAnimDuration();
};
