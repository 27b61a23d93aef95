/*
 * Makes a skeleton usable as a scene item by passing playback, idles and freezing on to a
 * SkeletonStepPlayer. Subclasses can take their steps from elsewhere by overriding StepAt, and can
 * react to animation events in OnTrackEntryEvent.
 */
#pragma once
#include <vector>

#include "engine/skeleton/BoneFollower.h"
#include "meta/scenes/items/SkeletonStepPlayer.h"

// A scene item that is a skeleton with one animation for each step.
class SpineMetaSceneItem : public AMetaSceneItem {
 public:
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  Ref<Engine::BoneFollower> progressParticleBoneFollower;  // without one the item sends no progress trail
  // May be empty; the data of the graphic is used then.
  std::shared_ptr<const Engine::SkeletonData> skeletonDataAsset;
  // The bone set at creation; a trail switches the follower to the bone of the current step.
  std::string progressParticleBoneName;
  std::vector<SpineMetaSceneItemStepInformation> spineMetaSceneItemStepInformations;
  static constexpr Engine::Note Notes[] = {{"progressParticleBoneFollower", Engine::MayBeUnbound}};

  void Play(const MetaSceneItemPlayParams& params) override;
  void PlayIdle() override;
  void PlayItemCompleteParticle(const Action<>& onComplete) override;
  void PlayAllMetaSceneCompletedParticle() override;
  float GetAnimationDurationForGivenStep(int stepIndex) const override;
  void StopIdles() override { _player.StopIdle(); }
  void PlayFirstFrameOnly() override { ShowFirstFrameOfStep(0); }
  // Skips the checks for a replay and for an empty bone that PlayItemCompleteParticle makes.
  void PlayProgressParticle() { StartProgressTrail(nullptr); }
  void FreezeGraphic(bool shouldFreeze) { _player.FreezeGraphic(shouldFreeze); }

  void OnCreated() override;
  void OnEnabled() override { _player.OnEnabled(); }
  void OnDisabled() override { _player.OnDisabled(); }

 protected:
  // The address of the result is kept after the call, so an override must return an object that
  // lives on, not a temporary. An index outside the list throws.
  virtual const SpineMetaSceneItemStepInformation& StepAt(int stepIndex) const {
    return spineMetaSceneItemStepInformations.at(stepIndex);
  }
  virtual void OnTrackEntryEvent(const Engine::SkeletonEntry& entry, const Engine::AnimationEvent& event);
  void ShowFirstFrameOfStep(int stepIndex);
  Vec3 ProgressTrailOrigin() override;

  SkeletonStepPlayer _player;

 private:
  // Null until a step is played, shown or idled.
  const SpineMetaSceneItemStepInformation* _currentStepInformation = nullptr;
  bool _loopsFirstStep = false;  // an item that was never played idles with the animation of step 0

  BOOST_DESCRIBE_CLASS(SpineMetaSceneItem, (AMetaSceneItem),
                       (skeletonGraphic, progressParticleBoneFollower, skeletonDataAsset, progressParticleBoneName,
                        spineMetaSceneItemStepInformations),
                       (), ())
};
