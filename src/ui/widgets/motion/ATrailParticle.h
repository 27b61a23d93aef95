#pragma once
#include "engine/particles/ParticleGraphic.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Base of the glowing particles that fly to a bar or a row.
class ATrailParticle : public Component {
 public:
  float speed = 11;  // world units a second
  float xDistFromBar = 0.7f, yDistFromBar = 0, yMiddleFromCenter = 1, yDownFromInit = 0.75f;
  float durationCap = 1;

 protected:
  static constexpr float Slide = 1.25f;  // world units behind the target, which the speed allows for

  // Takes world positions. The particle is put away when the sequence ends, to which the caller may append.
  Engine::Sequence Fly(Engine::ParticleGraphic& particle, Vec3 from, Vec3 to) const;
  float SecondsPerUnit(float distance) const;

  Engine::Sequence _sequence;

  BOOST_DESCRIBE_CLASS(ATrailParticle, (Component),
                       (speed, xDistFromBar, yDistFromBar, yMiddleFromCenter, yDownFromInit, durationCap), (), ())
};
