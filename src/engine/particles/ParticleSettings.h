#pragma once
#include <optional>

#include "engine/base/Ref.h"
#include "engine/draw/Sprite.h"
#include "engine/particles/ParticleShape.h"
#include "engine/particles/ParticleValue.h"

namespace Engine {

class Object;

// What particles count their places from once they are born.
enum class ParticleSpace : std::uint8_t { World, Local, Custom };
BOOST_DESCRIBE_ENUM(ParticleSpace, World, Local, Custom)
enum class ParticlePictures : std::uint8_t { OneOf, Sequence };
BOOST_DESCRIBE_ENUM(ParticlePictures, OneOf, Sequence)
enum class ParticleLook : std::uint8_t { Flat, Stretched, WithTrail };
BOOST_DESCRIBE_ENUM(ParticleLook, Flat, Stretched, WithTrail)

struct ParticleBurst {
  float time = 0;
  ParticleValue count = 10;
};
BOOST_DESCRIBE_STRUCT(ParticleBurst, (), (time, count))

struct ParticleEmission {
  bool isOn = true;
  ParticleValue rateOverTime;      // a second
  ParticleValue rateOverDistance;  // for each unit that the system moves
  std::vector<ParticleBurst> bursts;
};
BOOST_DESCRIBE_STRUCT(ParticleEmission, (), (isOn, rateOverTime, rateOverDistance, bursts))

// Comes on top of the speed a particle was born with.
struct ParticleVelocity {
  ParticleValue x, y;
  Vec2 multiplier{1, 1};
};
BOOST_DESCRIBE_STRUCT(ParticleVelocity, (), (x, y, multiplier))

struct ParticleSpeedLimit {
  bool isOn = false;
  float speed = 0;
  float damping = 0.1f;  // the part of what is above it that goes away in 1/60 s
};
BOOST_DESCRIBE_STRUCT(ParticleSpeedLimit, (), (isOn, speed, damping))

struct ParticleTrail {
  float seconds = 0.25f;  // how long a place is remembered
  float width = 0.6f;     // of the particle's own
  Sprite sprite;
};
BOOST_DESCRIBE_STRUCT(ParticleTrail, (), (seconds, width, sprite))

// What a designer says of one system. Lengths are units of its object, angles degrees; "over the lifetime" goes from 0
// to 1, and what particles are born with follows the time of the system in the same way.
struct ParticleSettings {
  float duration = 1;
  bool looping = false;
  bool prewarm = false;  // begins as if it had run for a while
  bool playsWhenEnabled = false;
  ParticleValue startDelay;
  float simulationSpeed = 1;
  int maxParticles = 1000;

  ParticleEmission emission;
  ParticleShape shape;
  ParticleSpace space = ParticleSpace::World;
  Ref<Object> customSpace;

  ParticleValue startLifetime = 1;
  ParticleValue startSpeed;
  ParticleValue startSize = 1;              // the longer side of the picture
  std::optional<ParticleValue> startSizeY;  // its height, when it does not keep its shape; startSize is the width then
  ParticleValue startRotation;
  ParticleColor startColor;

  float gravity = 0;  // downwards, a second and second
  ParticleVelocity velocityOverLifetime;
  ParticleSpeedLimit speedLimit;
  Gradient colorOverLifetime;
  Curve sizeOverLifetime;   // none: it stays
  Curve sizeYOverLifetime;  // on top of it, for what turns over in the air
  ParticleValue rotationOverLifetime;  // degrees a second

  std::vector<Sprite> sprites;  // none: a dot
  ParticlePictures pictures = ParticlePictures::OneOf;
  float cycles = 1;  // of the sequence
  ParticleLook look = ParticleLook::Flat;
  float stretch = 0.1f;  // how many seconds of its flight a stretched one is longer
  ParticleTrail trail;
};
BOOST_DESCRIBE_STRUCT(ParticleSettings, (),
                      (duration, looping, prewarm, playsWhenEnabled, startDelay, simulationSpeed, maxParticles, emission,
                       shape, space, customSpace, startLifetime, startSpeed, startSize, startSizeY, startRotation,
                       startColor, gravity, velocityOverLifetime, speedLimit, colorOverLifetime, sizeOverLifetime,
                       sizeYOverLifetime, rotationOverLifetime, sprites, pictures, cycles, look, stretch, trail))

}  // namespace Engine
