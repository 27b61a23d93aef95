#pragma once
#include "board/effects/skeletons/SpineTypes.h"
#include "board/pool/APoolable.h"
#include "engine/skeleton/SkeletonGraphic.h"

// A skeleton that represents a mission on a screen.
class MissionElementSpineController : public APoolable {
 public:
  // Set by its template.
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  std::string animationReferenceAsset;  // the name of its clip

  ::SpineAnimationType SpineAnimationType() const { return _spineAnimationType; }
  void Init(::SpineAnimationType spineAnimationType) { _spineAnimationType = spineAnimationType; }
  void Play();
  void UpdateSkin(const std::string& skinName) { skeletonGraphic->SetSkin(skinName); }
  void OnSentBackToPool() override;

 private:
  ::SpineAnimationType _spineAnimationType = {};

  BOOST_DESCRIBE_CLASS(MissionElementSpineController, (APoolable), (skeletonGraphic, animationReferenceAsset), (), ())
};
