#pragma once
#include "board/pool/APoolable.h"
#include "engine/skeleton/Animator.h"

// The look of a piece that a colour blaster has turned into a projectile: it pops up and hovers until it is fired.
class PropellerProjectileCreationController : public APoolable {
 public:
  Ref<Engine::Animator> animator;

  void SetTriggerForAnimType(bool isTriplePlaneEventActive) {
    animator->SetTrigger(isTriplePlaneEventActive ? "tripleRocket" : "blueRocket");
  }

  BOOST_DESCRIBE_CLASS(PropellerProjectileCreationController, (APoolable), (animator), (), ())
};
