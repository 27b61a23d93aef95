#pragma once
#include <vector>

#include "engine/draw/Material.h"
#include "engine/tween/Ease.h"
#include "foundation/records/ViewRecords.h"

class ParticleSystemEmitter;

// One effect of the board. There is one object of it, which plays at many places at a time.
class MultipleParticleSystemParent : public Component {
 public:
  std::shared_ptr<Engine::Material> ParticleMaterial;  // of an effect that is tinted

  // At a place in the world, or with a target at a place on it. Gives the id of this play. Variables that are not read
  // only once can be changed while it plays.
  int Play(const Transform* targetTransform, Vec3 offset, const ChangeableVariables* changeableVariables = nullptr,
           bool isReadOnceVariables = false);
  void Stop(int emitterId, bool clearParticles);
  void StopAll(bool clearParticles);
  void ChangeSize(int emitterId, float size, bool isRelative, float tweenDuration, const Engine::Ease& tweenEase);
  void CacheParticleMaterial(std::shared_ptr<Engine::Material> material) { ParticleMaterial = std::move(material); }

  void OnCreated() override;

 private:
  static inline int _emitterId = 0;  // the last one given

  std::vector<Ref<ParticleSystemEmitter>> _particleEmitters;

  BOOST_DESCRIBE_CLASS(MultipleParticleSystemParent, (Component), (), (), ())
};
