#pragma once
#include "engine/particles/ParticleGraphic.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

namespace UI::FX {

// Flies a glowing particle from a newly built scene item to the progress bar of the home page.
class MetaProgressTrailParticle : public Component {
 public:
  Ref<Engine::ParticleGraphic> metaProgressParticle;
  float speed = 0;  // world units a second
  float xDistFromBar = 0.7f, yDistFromBar = 0, yMiddleFromCenter = 1, yDownFromInit = 0.75f;
  float durationCap = 1;

  void OnCreated() override;
  void OnStarted() override;

 private:
  void Play(Vec3 from);

  Engine::Sequence _sequence;
  bool _hasArrived = false;

  BOOST_DESCRIBE_CLASS(MetaProgressTrailParticle, (Component),
                       (metaProgressParticle, speed, xDistFromBar, yDistFromBar, yMiddleFromCenter, yDownFromInit,
                        durationCap),
                       (), ())
};

}  // namespace UI::FX
