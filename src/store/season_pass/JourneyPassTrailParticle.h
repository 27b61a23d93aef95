#pragma once
#include "ui/widgets/motion/ATrailParticle.h"

// Flies a glowing trail from the points bar of the season pass to a row.
class JourneyPassTrailParticle : public ATrailParticle {
 public:
  Ref<Engine::ParticleGraphic> journeyPassTrailParticle;

  // Takes world positions. Returns false, and never calls back, while another trail flies.
  bool PlayJourneyPassTrailParticle(Vec3 from, Vec3 to, const Action<>& onComplete);
  void Stop() { _sequence.Kill(); }

 private:
  BOOST_DESCRIBE_CLASS(JourneyPassTrailParticle, (ATrailParticle), (journeyPassTrailParticle), (), ())
};
