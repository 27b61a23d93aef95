#pragma once
#include "ui/widgets/motion/ATrailParticle.h"

namespace UI::FX {

// Flies a glowing particle from a newly built scene item to the progress bar of the home page.
class MetaProgressTrailParticle : public ATrailParticle {
 public:
  Ref<Engine::ParticleGraphic> metaProgressParticle;

  void OnCreated() override;
  void OnStarted() override;

 private:
  void Play(Vec3 from);

  bool _hasArrived = false;

  BOOST_DESCRIBE_CLASS(MetaProgressTrailParticle, (ATrailParticle), (metaProgressParticle), (), ())
};

}  // namespace UI::FX
