#pragma once
#include <vector>

#include "board/effects/skeletons/SpineController.h"
#include "engine/particles/ParticleSystem.h"

// Two special pieces that go off together.
class ComboSpineController : public SpineController {
 public:
  // Set by its template. With clips for child skeletons these play instead of the figure's own.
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

  std::vector<Ref<Engine::SkeletonRenderer>> _childSkeletonAnimations;  // its own among them

  BOOST_DESCRIBE_CLASS(ComboSpineController, (SpineController), (childSkeletonAnimReferences, extraParticleSystems), (),
                       ())
};
