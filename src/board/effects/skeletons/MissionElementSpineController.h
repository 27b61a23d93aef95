#pragma once
#include "board/effects/skeletons/SpineTypes.h"
#include "board/pool/APoolable.h"
#include "engine/skeleton/SkeletonGraphic.h"

// A figure that stands for a mission on the screens.
class MissionElementSpineController : public APoolable {
 public:
  // Set by its template.
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  std::string animationReferenceAsset;  // its clip

  ::SpineAnimationType SpineAnimationType() const { return _spineAnimationType; }
  void Init(::SpineAnimationType spineAnimationType) { _spineAnimationType = spineAnimationType; }
  void Play();
  void UpdateSkin(const std::string& skinName) { skeletonGraphic->SetSkin(skinName); }
  void OnSentBackToPool() override;

 private:
  ::SpineAnimationType _spineAnimationType = {};

  BOOST_DESCRIBE_CLASS(MissionElementSpineController, (APoolable), (skeletonGraphic, animationReferenceAsset), (), ())
};
