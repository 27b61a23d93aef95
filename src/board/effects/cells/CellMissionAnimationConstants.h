#pragma once
#include "engine/base/OrderedMap.h"

// The flight time of each collected item to its mission, in seconds. The mission's count changes when it lands.
struct CellMissionAnimationConstants {
  static const Engine::OrderedMap<int, float>& CellTypeIDToMissionAnimDuration();
};
