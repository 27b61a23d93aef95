/*
 * Drives one skeleton through a step and then into an idle cycle or a frozen rest. Play keeps a
 * copy of the step and starts its track; the completion of that track decides what follows and
 * reports onCompleted. An idle cycle keeps itself going, since the end of each animation starts
 * the next. The paths share FreezeGraphic, which thaws at once but freezes only after a delay.
 */
#include "meta/scenes/items/SkeletonStepPlayer.h"

#include "engine/tween/Tweens.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

void SkeletonStepPlayer::Play(const SpineMetaScenePlayableInformation& step, const MetaSceneItemPlayParams& params) {
  // Also cancels a freeze that is still waiting from the last step and would stop this one midway.
  FreezeGraphic(false);
  _step = step;
  _hasEffects = params.HasEffects();
  _isListeningEvents = !params.forceLastFrame;
  if (step.useCustomSkinName) skeleton->SetSkin(step.skinName);
  skeleton->ClearTrack();
  // Bones that the new animation does not key would otherwise keep the pose of the previous one.
  skeleton->SetupPose();
  skeleton->timeScale = step.Speed(params.playSpeedMultiplier);
  _trackEntry = skeleton->Play(step.animationReferenceAsset, params.forceLoop);
  _trackEntry.OnComplete(this, &SkeletonStepPlayer::OnTrackEntryCompleted);
  if (_isListeningEvents) _trackEntry.OnEvent(onEvent);
  if (_hasEffects && step.audioEnum != Game::Audio::AudioEnum::None) AudioManager::Play(step.audioEnum);
  // Listeners are attached before this, because a forced step crosses the whole track in this one
  // advance.
  skeleton->Advance(params.forceLastFrame ? _trackEntry.EndTime() : 0);
}

void SkeletonStepPlayer::OnTrackEntryCompleted() {
  // A looping track can complete again, and onCompleted must be reported once for a step.
  _trackEntry.RemoveListeners();
  _isListeningEvents = false;
  if (_hasEffects) PlayCompletedParticle(_step);
  if (_step.continueWithIdle) {
    skeleton->timeScale = _step.Speed(1);  // the speed of a replay ends with the step
    PlayIdle(_step.spineMetaSceneItemIdleInformation);
  } else {
    FreezeGraphic(true);
  }
  onCompleted();
}

void SkeletonStepPlayer::ShowFirstFrame(const SpineMetaScenePlayableInformation& step) {
  FreezeGraphic(false);
  skeleton->SetupPose();
  _trackEntry = skeleton->Play(step.animationReferenceAsset);
  skeleton->Advance(0);
  // The freeze below takes effect only after rules.freezeDelay, so clearing the track holds the
  // pose until then.
  skeleton->ClearTrack();
  FreezeGraphic(true);
}

void SkeletonStepPlayer::PlayIdle(const SpineMetaSceneItemIdleInformation& idle) {
  _idle = idle;
  _idleLoopCounter = CycleBegins;
  PlayNextIdleAnimation();
}

void SkeletonStepPlayer::PlayNextIdleAnimation() {
  FreezeGraphic(false);
  const bool startsOnce = rules.honorsPlayStartAnimationOnce && _idle.playStartAnimationOnce;
  bool isStart = false;
  // With a loopCount of 2 the order is loop, start, loop, loop, start, loop, loop. With startsOnce
  // it is start and then loops without end, because the counter stays at LoopsForever.
  if (_idleLoopCounter == StartIsNext || _idleLoopCounter >= _idle.loopCount) {
    isStart = true;
    _idleLoopCounter = 0;
  } else if (_idleLoopCounter == CycleBegins) {
    isStart = startsOnce;
    _idleLoopCounter = startsOnce ? LoopsForever : StartIsNext;
  } else if (!startsOnce) {
    ++_idleLoopCounter;
  }
  _idleTrackEntry =
      skeleton->Play(isStart ? _idle.startingAnimationReferenceAsset : _idle.loopingAnimationReferenceAsset);
  // An animation without real length would complete and restart over and over, so under
  // stopsOnEmptyIdle it ends the cycle with a freeze.
  _idleTrackEntry.OnComplete(this, [this] {
    StopIdle();
    if (rules.stopsOnEmptyIdle && _idleTrackEntry.EndTime() < 0.01f)
      FreezeGraphic(true);
    else
      PlayNextIdleAnimation();
  });
}

void SkeletonStepPlayer::PlayCompletedParticle(const SpineMetaScenePlayableInformation& step) const {
  if (step.completedParticle) step.completedParticle->PlayOn(*skeleton, step.completedParticleMeshShapeType);
}

void SkeletonStepPlayer::PlayHaptic(const Engine::AnimationEvent& event) const {
  // Silent for a forced step and after the step has completed.
  if (!_isListeningEvents) return;
  const auto type = static_cast<MetaSpineEventType>(event.Value);
  if (type == MetaSpineEventType::LightHaptic) HapticManager::PlayEmphasisHaptic(0.1936f, 0.5f);
  if (type == MetaSpineEventType::DefaultHaptic) HapticManager::PlayEmphasisHaptic(0.16f, 0.85f);
}

void SkeletonStepPlayer::FreezeGraphic(bool shouldFreeze) {
  _shouldFreezeGraphic = shouldFreeze;
  _freezeGraphicTween.Kill();
  if (!skeleton) return;
  if (!shouldFreeze) return skeleton->SetFrozen(false);
  if (!skeleton->GetObject().IsActive()) return;  // OnEnabled repeats the request
  _freezeGraphicTween = Engine::Tweens::Call(rules.freezeDelay, this, [this] {
    // The request is cleared as it is fulfilled, so a later OnEnabled does not freeze the skeleton
    // again.
    if (std::exchange(_shouldFreezeGraphic, false) && skeleton) skeleton->SetFrozen(true);
  });
}

// Drops a waiting freeze and lifts a finished one; only a request made while the skeleton is
// inactive lasts until OnEnabled.
void SkeletonStepPlayer::OnDisabled() { FreezeGraphic(false); }
