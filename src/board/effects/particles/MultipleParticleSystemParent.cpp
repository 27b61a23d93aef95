#include "board/effects/particles/MultipleParticleSystemParent.h"

#include "board/effects/particles/ParticleSystemEmitter.h"
#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(MultipleParticleSystemParent);

void MultipleParticleSystemParent::OnCreated() {
  if (!_particleEmitters.empty()) return;
  // Also for parts that are switched on later; until then they are silent.
  for (const Engine::ParticleSystem* system : GetObject().GetAllInChildren<Engine::ParticleSystem>(true))
    _particleEmitters.emplace_back(system->GetObject().Add<ParticleSystemEmitter>());
}

int MultipleParticleSystemParent::Play(const Transform* targetTransform, Vec3 offset,
                                       const ChangeableVariables* changeableVariables, bool isReadOnceVariables) {
  OnCreated();  // one that is made while its scene is still being made has not heard of it
  const int id = ++_emitterId;
  for (const auto& emitter : _particleEmitters)
    emitter->Emit(targetTransform, offset, id, changeableVariables, isReadOnceVariables);
  return id;
}

void MultipleParticleSystemParent::Stop(int emitterId, bool clearParticles) {
  for (const auto& emitter : _particleEmitters) emitter->Stop(emitterId, clearParticles);
}

void MultipleParticleSystemParent::StopAll(bool clearParticles) {
  for (const auto& emitter : _particleEmitters) emitter->StopAll(clearParticles);
}

void MultipleParticleSystemParent::ChangeSize(int emitterId, float size, bool isRelative, float tweenDuration,
                                              const Engine::Ease& tweenEase) {
  for (const auto& emitter : _particleEmitters)
    emitter->ChangeSize(emitterId, size, isRelative, tweenDuration, tweenEase);
}
