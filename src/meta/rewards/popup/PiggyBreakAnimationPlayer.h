#pragma once
#include <string>

#include "engine/particles/ParticleGraphic.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// A piggy bank that hops now and then until it is broken. Its template is "rewards/PiggyBreak".
class PiggyBreakAnimationPlayer : public Component {
 public:
  float interval = 2;      // seconds between two idle animations
  float partcleDelay = 1;  // from the end of the break animation to OnBreakAnimationComplete
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  std::string idleAnimation = "Idle", breakAnimation = "Break", breakStartEvent = "breakStart";
  Ref<Object> piggyMiddleObject;
  Ref<Engine::ParticleGraphic> piggyIdleBackParticle, openPiggyCoinParticle, openPiggyBreakParticle;
  Ref<Object> backgroundTransform;  // the parent of the coins while they fall

  Event<> OnBreakAnimationComplete;

  void Set();                 // back to an unbroken piggy bank
  void PlayBreakAnimation();  // waits for a running idle animation
  void StopIdleRoutine() { _idleRoutine.Stop(); }

  void OnCreated() override;
  void OnDisabled() override { _completion.Kill(); }

 private:
  enum class AnimationState { None, Idle, Break };

  Engine::Task<> IdleRoutine();
  void Play(AnimationState state);
  void OnAnimationCompleted();
  void OnBreakStarted();

  AnimationState _state = AnimationState::None;
  bool _isBreakQueued = false;
  Engine::Routine _idleRoutine;
  Engine::Tween _completion;
  Color _skeletonColor;
  Ref<Object> _coinParticleParent;

  BOOST_DESCRIBE_CLASS(PiggyBreakAnimationPlayer, (Component),
                       (interval, partcleDelay, skeletonGraphic, idleAnimation, breakAnimation, breakStartEvent,
                        piggyMiddleObject, piggyIdleBackParticle, openPiggyCoinParticle, openPiggyBreakParticle,
                        backgroundTransform),
                       (), ())
};
