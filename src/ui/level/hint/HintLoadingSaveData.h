#pragma once
#include "engine/base/Describe.h"

BOOST_DEFINE_ENUM_CLASS(HintType, Propeller, PropellerCombo, RainbowColorBlasterRainbowColorBlasterCombo,
                        ColorBlasterColorBlasterCombo, Link5, Link8, Link11)

// The saved position in the shuffled order of the loading hints.
struct HintLoadingSaveData {
  static inline int HintLoadingShuffleSeed = 0;  // 0: not drawn yet
  static inline int HintLoadingShowIndex = 0;

  static void UpdateShuffleSeed();
  // Every hint that applies to the player comes once before the order is shuffled again.
  static HintType TakeNextHint();

  BOOST_DESCRIBE_CLASS(HintLoadingSaveData, (), (HintLoadingShuffleSeed, HintLoadingShowIndex), (), ())
};
