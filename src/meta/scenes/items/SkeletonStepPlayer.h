#pragma once
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/tween/Tween.h"
#include "meta/scenes/items/AMetaSceneItem.h"
#include "meta/scenes/items/MetaSceneItemSteps.h"

// Plays steps and idle cycles on a skeleton, and freezes it while it rests. Skeleton items and skeleton playables each
// hold one.
class SkeletonStepPlayer : public Tracked {
 public:
  // Where the kinds of items differ.
  struct Rules {
    float freezeDelay = 0.25f;
    bool honorsPlayStartAnimationOnce = true;
    bool stopsOnEmptyIdle = true;
  };

  Rules rules;
  Ref<Engine::SkeletonGraphic> skeleton;
  Action<Engine::SkeletonEntry, Engine::AnimationEvent> onEvent;  // of a step that is really animated
  Action<> onCompleted;

  void Play(const SpineMetaScenePlayableInformation& step, const MetaSceneItemPlayParams& params);
  void ShowFirstFrame(const SpineMetaScenePlayableInformation& step);
  void PlayIdle(const SpineMetaSceneItemIdleInformation& idle);
  void StopIdle() { _idleTrackEntry.RemoveListeners(); }  // the running animation plays to its end
  void PlayCompletedParticle(const SpineMetaScenePlayableInformation& step) const;
  void PlayHaptic(const Engine::AnimationEvent& event) const;

  void FreezeGraphic(bool shouldFreeze);
  void OnEnabled() { FreezeGraphic(_shouldFreezeGraphic); }
  void OnDisabled();

 private:
  // Positions in the idle cycle; from 0 on it counts the looping animations.
  static constexpr int StartIsNext = -1, CycleBegins = -2, LoopsForever = -3;

  void OnTrackEntryCompleted();
  void PlayNextIdleAnimation();

  SpineMetaScenePlayableInformation _step;
  SpineMetaSceneItemIdleInformation _idle;
  Engine::SkeletonEntry _trackEntry, _idleTrackEntry;
  int _idleLoopCounter = StartIsNext;
  bool _hasEffects = false, _isListeningEvents = false, _shouldFreezeGraphic = false;
  Engine::Tween _freezeGraphicTween;
};
