#pragma once
#include <vector>

#include "board/effects/skeletons/SpineTypes.h"
#include "engine/base/Describe.h"
#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"

class Item;

BOOST_DEFINE_ENUM_CLASS(MetaAnimationTypes, None, Particle, Scale, Spine)

// Plays what happens to be seen of an item that is hit or destroyed. The metas of the items list what.
class AnimationBase {
 public:
  struct Meta {
    std::vector<int> health;  // the healths before the hit at which it plays; empty: always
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
  bool hasCustomOffset = false;  // it stays on the anchor of a big item

  int ParticleSystemID() const;  // of its template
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
