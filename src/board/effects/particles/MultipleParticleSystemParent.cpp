/*
 * Treats all particle systems below one object as a single effect by passing each call on to an
 * emitter on every system. Play gives all of them the same id, and Stop and ChangeSize use that id
 * to address one playback while others go on.
 */
#include "board/effects/particles/MultipleParticleSystemParent.h"

#include "board/effects/particles/ParticleSystemEmitter.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(MultipleParticleSystemParent);

void MultipleParticleSystemParent::OnCreated() {
  // Play calls this as well, and a second run would add another emitter to each system.
  if (!_particleEmitters.empty()) return;
  // Includes inactive systems, which emit nothing until they are activated.
  for (const Engine::ParticleSystem* system : GetObject().GetAllInChildren<Engine::ParticleSystem>(true))
    _particleEmitters.emplace_back(system->GetObject().Add<ParticleSystemEmitter>());
}

int MultipleParticleSystemParent::Play(const Transform* targetTransform, Vec3 offset,
                                       const ChangeableVariables* changeableVariables, bool isReadOnceVariables) {
  OnCreated();  // it has not run yet if the scene is still being built
  // The counter is static, so two effects never hand out the same id. The first one is 1.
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
