#pragma once
#include "board/effects/cells/AnimationBase.h"

// Plays a particle effect at the centre of the item.
class ParticleCellAnimation : public AnimationBase {
 public:
  void DoAnimate(Item& target, const Meta& meta) override;
  MetaAnimationTypes MetaAnimationType() const override { return MetaAnimationTypes::Particle; }
};

// Scales the item until the animation ends.
class ScaleCellAnimation : public AnimationBase {
 public:
  void DoAnimate(Item& target, const Meta& meta) override;
  MetaAnimationTypes MetaAnimationType() const override { return MetaAnimationTypes::Scale; }
};

// Plays the hit on a skeletal animation that replaces the item's sprite.
class SpineCellAnimation : public AnimationBase {
 public:
  void DoAnimate(Item& target, const Meta& meta) override;
  MetaAnimationTypes MetaAnimationType() const override { return MetaAnimationTypes::Spine; }
};
