#pragma once
#include "engine/particles/ParticleSystem.h"
#include "foundation/Names.h"

// Sets the speed of the effect on the same object, so that an animation can slow it down.
class VisualEffectTimeScale : public Component {
 public:
  float SimulationTimeScale = 1;

  void OnCreated() override { _graph = GetObject().Get<Engine::ParticleSystem>(); }
  void OnFrame() override {
    if (_graph) _graph->simulationSpeed = SimulationTimeScale;
  }

 private:
  Ref<Engine::ParticleSystem> _graph;

  BOOST_DESCRIBE_CLASS(VisualEffectTimeScale, (Component), (SimulationTimeScale), (), ())
};
