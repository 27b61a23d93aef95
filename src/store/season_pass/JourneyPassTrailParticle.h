#pragma once
#include "engine/particles/ParticleGraphic.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Flies a glowing trail from the points bar of the season pass to a row.
class JourneyPassTrailParticle : public Component {
 public:
  Ref<Engine::ParticleGraphic> journeyPassTrailParticle;
  float speed = 11;  // world units a second
  float xDistFromBar = 0.7f, yDistFromBar = 0, yMiddleFromCenter = 1, yDownFromInit = 0.75f;
  float durationCap = 1;

  // Takes world positions. Returns false, and never calls back, while another trail flies.
  bool PlayJourneyPassTrailParticle(Vec3 from, Vec3 to, const Action<>& onComplete);
  void Stop() { _sequence.Kill(); }

 private:
  Engine::Sequence _sequence;

  BOOST_DESCRIBE_CLASS(JourneyPassTrailParticle, (Component),
                       (journeyPassTrailParticle, speed, xDistFromBar, yDistFromBar, yMiddleFromCenter, yDownFromInit,
                        durationCap),
                       (), ())
};
