#pragma once
#include <memory>
#include <vector>

#include "engine/particles/ParticleSystem.h"
#include "foundation/Names.h"
#include "foundation/records/SerializedDictionary.h"

// The settings of the burst of a linked piece, for one range of link lengths.
struct IntervalConfigs {
  float startSize = 1;  // multiplier
  int burstAmount = 1;  // multiplier
  bool limitVelocityOverLifetime = false;
  Vec3 velocityOverLifeTimeMultiplier{1, 1, 1};
  bool shouldPlayExtras = false;
  bool shakeScreenLow = false, shakeScreenMedium = false, shakeScreenHigh = false;

  BOOST_DESCRIBE_CLASS(IntervalConfigs, (),
                       (startSize, burstAmount, limitVelocityOverLifetime, velocityOverLifeTimeMultiplier,
                        shouldPlayExtras, shakeScreenLow, shakeScreenMedium, shakeScreenHigh),
                       (), ())
};

struct BasicPieceDestroyParticleData {
  SerializedDictionary<int, IntervalConfigs> intervalParticleDictionary;  // by the longest link length of each range

  BOOST_DESCRIBE_CLASS(BasicPieceDestroyParticleData, (), (intervalParticleDictionary), (), ())
};

// Scales the destroy effect on its object with the length of the link.
class BasicPieceDestroyParticle : public Component {
 public:
  // Set by its template.
  Ref<Object> rootParticle, extraParticlesRoot;

  void Initialize(std::shared_ptr<BasicPieceDestroyParticleData> data);
  void Configure(int linkSize);

 private:
  struct Child {
    Ref<Engine::ParticleSystem> System;
    float InitialSize;
    int InitialBurst;
  };

  std::shared_ptr<BasicPieceDestroyParticleData> _data;
  std::vector<Child> _childParticles;
  std::vector<Ref<Engine::ParticleSystem>> _extras;  // for long links only
  std::vector<int> _configOrderList;

  BOOST_DESCRIBE_CLASS(BasicPieceDestroyParticle, (Component), (rootParticle, extraParticlesRoot), (), ())
};
