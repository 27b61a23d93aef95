/*
 * Keeps the new look on a live skeleton beneath a baked picture of the old one, and uncovers it
 * with a tween. Play selects the step that the private helpers and the particle calls then read.
 */
#pragma once
#include <vector>

#include "engine/skeleton/BoneFollower.h"
#include "meta/scenes/items/AMetaSceneItem.h"
#include "meta/scenes/items/BakedSkeletonGraphic.h"
#include "meta/scenes/items/MetaSceneItemSteps.h"

// A scene item whose old look fades away behind a sweeping particle effect and reveals the new one.
class SpineTransitionMetaSceneItem : public AMetaSceneItem {
 public:
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  Ref<BakedSkeletonGraphic> bakedSkeletonGraphic;  // the old look, drawn over the skeleton
  // Play keeps a pointer to one of these entries, so the list must not change after that.
  std::vector<SpineTransitionMetaSceneItemStepInformation> stepInformations;
  Ref<Engine::ParticleGraphic> transitionParticle;
  // If false, the effect stays where it is while its scale and the fade still follow the sweep.
  bool isTransitionParticleFollowingTransition = true;
  Ref<Engine::BoneFollower> progressParticleBoneFollower;

  void Play(const MetaSceneItemPlayParams& params) override;
  void PlayItemCompleteParticle(const Action<>& onComplete) override;
  void PlayAllMetaSceneCompletedParticle() override;

  void OnCreated() override;
  // The effect stays hidden until Sweep turns it on.
  void OnEnabled() override { transitionParticle->GetObject().SetActive(false); }

 protected:
  Vec3 ProgressTrailOrigin() override;

 private:
  void ShowNewLook();
  void Sweep();
  void SetSweepProgress(float progress);
  void OnSwept(const std::vector<float>& simulationSpeeds);
  Transform& FirstSystem() const;

  const SpineTransitionMetaSceneItemStepInformation* _currentStepInformation = nullptr;
  // Sweeps scale from this value and not from the current scale, so repeated sweeps do not add up.
  Vec3 _initialParticleScale;

  BOOST_DESCRIBE_CLASS(SpineTransitionMetaSceneItem, (AMetaSceneItem),
                       (skeletonGraphic, bakedSkeletonGraphic, stepInformations, transitionParticle,
                        isTransitionParticleFollowingTransition, progressParticleBoneFollower),
                       (), ())
};
