#pragma once
#include "board/effects/AnimationBase.h"

// Finds who plays an animation of an item; none as yet.
class AnimationFactory {
 public:
  static AnimationBase* GetCellAnimationBase(const AnimationBase::Meta& /*meta*/) { return nullptr; }
};
