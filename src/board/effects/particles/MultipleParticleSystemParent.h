#pragma once
#include <vector>

#include "engine/draw/Material.h"
#include "engine/tween/Ease.h"
#include "foundation/records/ViewRecords.h"

class ParticleSystemEmitter;

// One particle effect of the board. It exists once and can play at many positions at the same time.
class MultipleParticleSystemParent : public Component {
 public:
  std::shared_ptr<Engine::Material> ParticleMaterial;  // set only for effects that are tinted

  // Plays at a world position, or at an offset from a target, and returns the emission id. Variables that are not
  // read-once can be changed while it plays.
  int Play(const Transform* targetTransform, Vec3 offset, const ChangeableVariables* changeableVariables = nullptr,
           bool isReadOnceVariables = false);
  void Stop(int emitterId, bool clearParticles);
  void StopAll(bool clearParticles);
  void ChangeSize(int emitterId, float size, bool isRelative, float tweenDuration, const Engine::Ease& tweenEase);
  void CacheParticleMaterial(std::shared_ptr<Engine::Material> material) { ParticleMaterial = std::move(material); }

  void OnCreated() override;

 private:
  static inline int _emitterId = 0;  // the last id that was handed out

  std::vector<Ref<ParticleSystemEmitter>> _particleEmitters;

  BOOST_DESCRIBE_CLASS(MultipleParticleSystemParent, (Component), (), (), ())
};
