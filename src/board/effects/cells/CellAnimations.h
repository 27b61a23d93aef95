#pragma once
#include "board/effects/cells/AnimationBase.h"

// An effect at the middle of the item.
class ParticleCellAnimation : public AnimationBase {
 public:
  void DoAnimate(Item& target, const Meta& meta) override;
  MetaAnimationTypes MetaAnimationType() const override { return MetaAnimationTypes::Particle; }
};

// The item grows or shrinks until its end.
class ScaleCellAnimation : public AnimationBase {
 public:
  void DoAnimate(Item& target, const Meta& meta) override;
  MetaAnimationTypes MetaAnimationType() const override { return MetaAnimationTypes::Scale; }
};

// A figure takes the hit in its place.
class SpineCellAnimation : public AnimationBase {
 public:
  void DoAnimate(Item& target, const Meta& meta) override;
  MetaAnimationTypes MetaAnimationType() const override { return MetaAnimationTypes::Spine; }
};
