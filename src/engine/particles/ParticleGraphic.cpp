/*
 * Passes playback calls and drawing on to the particle systems on its object and below. Each call
 * goes through Systems, which rebuilds the shared list `_systems` by walking the hierarchy, so
 * systems that were added or removed need no bookkeeping. Draw then reorders that same list in
 * place.
 */
#include "engine/particles/ParticleGraphic.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/particles/ParticleSystem.h"

namespace Engine {

ENGINE_COMPONENT(ParticleGraphic);

const std::vector<ParticleSystem*>& ParticleGraphic::Systems() const {
  _systems.clear();
  CollectSystems(GetObject());
  return _systems;
}

void ParticleGraphic::CollectSystems(const Object& object) const {
  for (const auto& component : object.Components())
    if (auto* system = dynamic_cast<ParticleSystem*>(component.get())) _systems.push_back(system);
  // A child with its own ParticleGraphic is skipped with all that is below it, as that graphic
  // handles those systems.
  for (int i = 0; i < object.ChildCount(); ++i)
    if (!object.Child(i).Get<ParticleGraphic>()) CollectSystems(object.Child(i));
}

// Passes false because the list already contains the systems further down; otherwise they would be
// reached several times.
void ParticleGraphic::Play() {
  for (ParticleSystem* system : Systems()) system->Play(false);
}
void ParticleGraphic::Pause() {
  for (ParticleSystem* system : Systems()) system->Pause(false);
}
void ParticleGraphic::Stop() {
  for (ParticleSystem* system : Systems()) system->Stop(false);
}
void ParticleGraphic::StopAndClear() {
  for (ParticleSystem* system : Systems()) system->StopAndClear(false);
}
void ParticleGraphic::Clear() {
  for (ParticleSystem* system : Systems()) system->Clear(false);
}
void ParticleGraphic::Emit(int count) {
  for (ParticleSystem* system : Systems()) system->Emit(count);
}

bool ParticleGraphic::IsPlaying() const {
  const auto& systems = Systems();
  return std::any_of(systems.begin(), systems.end(), [](const ParticleSystem* system) { return system->IsPlaying(); });
}

float ParticleGraphic::LongestLifetime() const {
  float longest = 0;
  for (const ParticleSystem* system : Systems()) longest = std::max(longest, system->startLifetime.High());
  return longest;
}

float ParticleGraphic::LongestDuration() const {
  float longest = 0;
  for (const ParticleSystem* system : Systems()) longest = std::max(longest, system->duration);
  return longest;
}

void ParticleGraphic::Draw(DrawList& list, Color tint) {
  // Refills `_systems`, which is then sorted by `order`; systems of equal order stay in hierarchy
  // order.
  Systems();
  // Insertion sort: there are few systems, and they are nearly always sorted already.
  for (std::size_t i = 1; i < _systems.size(); ++i)
    for (std::size_t j = i; j > 0 && _systems[j]->order < _systems[j - 1]->order; --j)
      std::swap(_systems[j], _systems[j - 1]);
  for (ParticleSystem* system : _systems)
    if (system->IsEnabled()) system->DrawTinted(list, tint);
}

}  // namespace Engine
