/*
 * Plays the steps of a skeleton item through its SkeletonStepPlayer and remembers which step is
 * current. OnCreated has to run first, because it gives the player its skeleton and the callbacks
 * that lead back to OnTrackEntryEvent and CompletePlay. Idles, trails and completion particles
 * then read the step that was last played or shown.
 */
#include "meta/scenes/items/SpineMetaSceneItem.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(SpineMetaSceneItem);

void SpineMetaSceneItem::OnCreated() {
  // An item without an asset of its own keeps the data already set on the graphic.
  if (skeletonDataAsset && skeletonGraphic->data != skeletonDataAsset) skeletonGraphic->SetData(skeletonDataAsset);
  if (progressParticleBoneFollower) {
    progressParticleBoneFollower->bone = progressParticleBoneName;
    progressParticleBoneFollower->SetOn(false);  // it only moves when a trail starts
  }
  _player.skeleton = skeletonGraphic;
  _player.onEvent = {this, &SpineMetaSceneItem::OnTrackEntryEvent};
  _player.onCompleted = {this, &SpineMetaSceneItem::CompletePlay};
}

void SpineMetaSceneItem::Play(const MetaSceneItemPlayParams& params) {
  _currentStepInformation = &StepAt(params.stepIndex);
  _loopsFirstStep = false;
  _player.Play(*_currentStepInformation, BeginPlay(params));
}

void SpineMetaSceneItem::PlayIdle() {
  if (!_currentStepInformation) {
    _currentStepInformation = &StepAt(0);
    _loopsFirstStep = true;
  }
  const std::string& animation = _currentStepInformation->animationReferenceAsset;
  // The starting and the looping animation are the same here, so step 0 simply repeats whichever
  // of them the cycle picks.
  _player.PlayIdle(_loopsFirstStep ? SpineMetaSceneItemIdleInformation{animation, animation, 1, false}
                                   : _currentStepInformation->spineMetaSceneItemIdleInformation);
}

void SpineMetaSceneItem::ShowFirstFrameOfStep(int stepIndex) {
  _currentStepInformation = &StepAt(stepIndex);
  _player.ShowFirstFrame(*_currentStepInformation);
}

void SpineMetaSceneItem::PlayItemCompleteParticle(const Action<>& onComplete) {
  // The order of the checks matters: without a follower onComplete runs even in a replay, while
  // with one a replay ends without calling it.
  if (!progressParticleBoneFollower) return onComplete();
  if (PlayParams().isPlayingForReplay) return;
  if (!_currentStepInformation || _currentStepInformation->progressParticleBone.empty()) return onComplete();
  StartProgressTrail(onComplete);
}

Vec3 SpineMetaSceneItem::ProgressTrailOrigin() {
  if (!progressParticleBoneFollower || !_currentStepInformation) return AMetaSceneItem::ProgressTrailOrigin();
  progressParticleBoneFollower->SetBone(_currentStepInformation->progressParticleBone);
  // The follower is switched off, so it has to be moved to the bone by hand before its position is
  // read.
  progressParticleBoneFollower->Follow();
  return progressParticleBoneFollower->GetTransform().Position() + _currentStepInformation->progressParticleBoneOffset;
}

void SpineMetaSceneItem::PlayAllMetaSceneCompletedParticle() {
  if (IsEnabled() && _currentStepInformation) _player.PlayCompletedParticle(*_currentStepInformation);
}

float SpineMetaSceneItem::GetAnimationDurationForGivenStep(int stepIndex) const {
  // A template is asked too, and there the graphic has not been given its data yet.
  const auto& data = skeletonDataAsset ? skeletonDataAsset : skeletonGraphic->data;
  // Missing data or an animation that the data does not contain counts as a duration of 0.
  const Engine::AnimationClip* clip = data ? data->FindClip(StepAt(stepIndex).animationReferenceAsset) : nullptr;
  return clip ? clip->Duration : 0;
}

void SpineMetaSceneItem::OnTrackEntryEvent(const Engine::SkeletonEntry&, const Engine::AnimationEvent& event) {
  _player.PlayHaptic(event);
}
