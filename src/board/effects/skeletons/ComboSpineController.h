#pragma once
#include <vector>

#include "board/effects/skeletons/SpineController.h"
#include "engine/particles/ParticleSystem.h"

// The skeleton that plays while two merged special pieces charge.
class ComboSpineController : public SpineController {
 public:
  // Set by its template. If clips are listed, the child skeletons play them instead of the requested clip.
  std::vector<std::string> childSkeletonAnimReferences;
  std::vector<Ref<Engine::ParticleSystem>> extraParticleSystems;

  void Init(::SpineAnimationType spineAnimationType) override;
  void Play(::SpinePlayAnimationType spinePlayAnimationType, const Action<>& animationCompleteCallBack);
  void OnSentBackToPool() override;

 protected:
  void OnTrackEntryOnComplete(const Engine::SkeletonEntry& entry) override;

 private:
  static void UpdateSkinWithSkeletonAnimForPropeller(Engine::Skeleton& skeleton);
  void PlayExtraParticles();

  std::vector<Ref<Engine::SkeletonRenderer>> _childSkeletonAnimations;  // includes its own skeleton

  BOOST_DESCRIBE_CLASS(ComboSpineController, (SpineController), (childSkeletonAnimReferences, extraParticleSystems), (),
                       ())
};
