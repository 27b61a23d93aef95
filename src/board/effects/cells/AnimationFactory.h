#pragma once
#include "board/effects/cells/AnimationBase.h"

// Returns the player for one kind of item animation.
class AnimationFactory {
 public:
  static AnimationBase& GetCellAnimationBase(const AnimationBase::Meta& meta);
};
