#pragma once
#include "foundation/Names.h"

// Shakes the board when something big goes off; not yet.
class ScreenShaker {
 public:
  static void ResetAllShakeTweens(Vec3 /*cameraPosition*/, bool /*isHardReset*/) {}
};
