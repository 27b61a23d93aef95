#pragma once
#include "engine/base/Describe.h"

// The saved state of the player's team. STAND-IN: only the flag of the unlock tutorial
struct TeamSaveData {
  static inline bool _isTutorialShown = false;

  BOOST_DESCRIBE_CLASS(TeamSaveData, (), (_isTutorialShown), (), ())
};
