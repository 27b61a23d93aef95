#pragma once
#include "board/pool/APoolable.h"
#include "board/specials/propeller/PropellerCargo.h"
#include "engine/skeleton/Animator.h"

// The lift-off of a propeller, from its cell to the point where it releases its projectiles.
class PropellerAnimatorController : public APoolable {
 public:
  Ref<Engine::Animator> animator;
  Ref<Engine::SpriteRenderer> spriteRenderer;
  Ref<PropellerCargo> cargo;
  Engine::Sprite normalPropeller, normalPropellerBlur, triplePropeller, triplePropellerBlur;

  void Play(bool goesLeft, const Action<>& callback);

  // Called by the events of the animation.
  void OnAnimationBegin();
  void OnBlurSpriteRequested();
  void OnAnimationCompleted();

 private:
  Action<> _completeCallBack;

  BOOST_DESCRIBE_CLASS(PropellerAnimatorController, (APoolable),
                       (animator, spriteRenderer, cargo, normalPropeller, normalPropellerBlur, triplePropeller,
                        triplePropellerBlur, OnAnimationBegin, OnBlurSpriteRequested, OnAnimationCompleted),
                       (), ())
};
