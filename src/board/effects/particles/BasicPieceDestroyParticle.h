#pragma once
#include <memory>
#include <vector>

#include "engine/particles/ParticleSystem.h"
#include "foundation/Names.h"
#include "foundation/records/SerializedDictionary.h"

// How the pieces of a link burst.
struct IntervalConfigs {
  float startSize = 1;  // times as large
  int burstAmount = 1;  // times as many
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
  SerializedDictionary<int, IntervalConfigs> intervalParticleDictionary;  // by the longest link it counts for

  BOOST_DESCRIBE_CLASS(BasicPieceDestroyParticleData, (), (intervalParticleDictionary), (), ())
};

// On an effect that grows with the link that set it off.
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
