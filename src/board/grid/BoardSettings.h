#pragma once
#include "app/config/RemoteConfigs.h"

// How the board feels: tuned here, and while playing from the debug panel.
struct BoardSettings {
  // By how many degrees the straight directions of a link are wider than the diagonal ones, on each side.
  static float GetNonDiagonalAngleWeight() {
    return static_cast<float>(RemoteConfigs::SmartLinkNonDiagonalAngleWeight) * 0.5f;
  }
};
