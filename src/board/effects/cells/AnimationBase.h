#pragma once
#include <vector>

#include "board/effects/skeletons/SpineTypes.h"
#include "engine/base/Describe.h"
#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"

class Item;

BOOST_DEFINE_ENUM_CLASS(MetaAnimationTypes, None, Particle, Scale, Spine)

// The base of the animations that play when an item is hit or destroyed. Each item's meta lists its animations.
class AnimationBase {
 public:
  struct Meta {
    std::vector<int> health;  // plays only at these healths before the hit; empty: always
    float startDelay = 0;

    virtual ~Meta() = default;
    BOOST_DESCRIBE_CLASS(Meta, (), (health, startDelay), (), ())
  };

  virtual ~AnimationBase() = default;
  virtual void DoAnimate(Item& target, const Meta& meta) = 0;
  virtual MetaAnimationTypes MetaAnimationType() const { return MetaAnimationTypes::None; }
};

struct ParticleMeta : AnimationBase::Meta {
  Ref<Object> particleSystem;  // a template
  float destroyTime = 5;
  bool hasCustomOffset = false;  // stays on the anchor cell of a big item

  int ParticleSystemID() const;  // the id of its template
  BOOST_DESCRIBE_CLASS(ParticleMeta, (AnimationBase::Meta), (particleSystem, destroyTime, hasCustomOffset), (), ())
};

struct ScaleMeta : AnimationBase::Meta {
  float targetScale = 0;
  BOOST_DESCRIBE_CLASS(ScaleMeta, (AnimationBase::Meta), (targetScale), (), ())
};

struct SpineMeta : AnimationBase::Meta {
  float timeScale = 1;
  SpinePlayAnimationType spinePlayAnimationType = {};
  int sortingOrder = 70;
  SortingLayerType sortingLayer = SortingLayerType::Default;
  float destroyTime = 5;
  BOOST_DESCRIBE_CLASS(SpineMeta, (AnimationBase::Meta),
                       (timeScale, spinePlayAnimationType, sortingOrder, sortingLayer, destroyTime), (), ())
};
