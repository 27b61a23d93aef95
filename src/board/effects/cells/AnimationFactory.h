#pragma once
#include "board/effects/cells/AnimationBase.h"

// Finds who plays an animation of an item.
class AnimationFactory {
 public:
  static AnimationBase* GetCellAnimationBase(const AnimationBase::Meta& meta);
};
