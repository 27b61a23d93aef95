#pragma once
#include <optional>

#include "engine/base/Ref.h"
#include "engine/draw/Sprite.h"
#include "engine/particles/ParticleShape.h"
#include "engine/particles/ParticleValue.h"

namespace Engine {

class Object;

// The coordinate space in which particles move after they are emitted.
enum class ParticleSpace : std::uint8_t { World, Local, Custom };
BOOST_DESCRIBE_ENUM(ParticleSpace, World, Local, Custom)
enum class ParticlePictures : std::uint8_t { OneOf, Sequence };
BOOST_DESCRIBE_ENUM(ParticlePictures, OneOf, Sequence)
enum class ParticleLook : std::uint8_t { Flat, Stretched, WithTrail };
BOOST_DESCRIBE_ENUM(ParticleLook, Flat, Stretched, WithTrail)

// Emits a number of particles at once, at a given time of the system.
struct ParticleBurst {
  float time = 0;
  ParticleValue count = 10;
};
BOOST_DESCRIBE_STRUCT(ParticleBurst, (), (time, count))

// How many particles a system emits, and when.
struct ParticleEmission {
  bool isOn = true;
  ParticleValue rateOverTime;      // particles per second
  ParticleValue rateOverDistance;  // particles per unit that the system moves
  std::vector<ParticleBurst> bursts;
};
BOOST_DESCRIBE_STRUCT(ParticleEmission, (), (isOn, rateOverTime, rateOverDistance, bursts))

// A velocity that is added to a particle's start velocity.
struct ParticleVelocity {
  ParticleValue x, y;
  Vec2 multiplier{1, 1};
};
BOOST_DESCRIBE_STRUCT(ParticleVelocity, (), (x, y, multiplier))

// Slows down particles that are faster than `speed`.
struct ParticleSpeedLimit {
  bool isOn = false;
  float speed = 0;
  float damping = 0.1f;  // the fraction of the excess speed that is removed every 1/60 s
};
BOOST_DESCRIBE_STRUCT(ParticleSpeedLimit, (), (isOn, speed, damping))

// The trail that each particle draws behind it.
struct ParticleTrail {
  float seconds = 0.25f;  // how far back in time the trail reaches
  float width = 0.6f;     // relative to the particle's size
  Sprite sprite;
};
BOOST_DESCRIBE_STRUCT(ParticleTrail, (), (seconds, width, sprite))

// The settings of one particle system. Lengths are in the units of its object and angles in degrees. Curves "over
// lifetime" run from 0 to 1 over a particle's life; curves of start values run from 0 to 1 over the system's duration.
struct ParticleSettings {
  float duration = 1;
  bool looping = false;
  bool prewarm = false;  // a looping system starts as if it had already been running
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
  ParticleValue startSize = 1;              // the longer side of the sprite
  std::optional<ParticleValue> startSizeY;  // if set, this is the height and startSize is the width
  ParticleValue startRotation;
  ParticleColor startColor;

  float gravity = 0;  // downwards, in units per second squared
  ParticleVelocity velocityOverLifetime;
  ParticleSpeedLimit speedLimit;
  Gradient colorOverLifetime;
  Curve sizeOverLifetime;              // empty: the size is constant
  Curve sizeYOverLifetime;             // also scales the height, so that confetti seems to tumble
  ParticleValue rotationOverLifetime;  // degrees per second

  std::vector<Sprite> sprites;  // empty: a soft dot is drawn
  ParticlePictures pictures = ParticlePictures::OneOf;
  float cycles = 1;  // how often the sprite sequence plays in a lifetime
  ParticleLook look = ParticleLook::Flat;
  float stretch = 0.1f;  // a stretched particle grows by its speed times this
  ParticleTrail trail;
};
BOOST_DESCRIBE_STRUCT(ParticleSettings, (),
                      (duration, looping, prewarm, playsWhenEnabled, startDelay, simulationSpeed, maxParticles,
                       emission, shape, space, customSpace, startLifetime, startSpeed, startSize, startSizeY,
                       startRotation, startColor, gravity, velocityOverLifetime, speedLimit, colorOverLifetime,
                       sizeOverLifetime, sizeYOverLifetime, rotationOverLifetime, sprites, pictures, cycles, look,
                       stretch, trail))

}  // namespace Engine
