/*
 * Lends out copies of particle templates and takes them back, keeping a list of copies for each
 * type. A copy is free while it is a child of the manager, so borrowing and returning are changes
 * of parent and no other record is kept. PlayParticleAtPosition runs the whole cycle: it borrows,
 * plays, waits, and then returns the particle or hands it to the caller's callback. The static
 * methods work through the single instance and do nothing without it.
 */
#include "meta/rewards/items/MenuParticleManager.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/data/EnumWords.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/utils/Looks.h"
#include "meta/rewards/items/PooledCopy.h"

ENGINE_COMPONENT(MenuParticleManager);

namespace UI::MenuRewards {

void MenuParticleManager::OnCreated() {
  Singleton::OnCreated();
  // A surplus manager must not fill a pool that nobody would use.
  if (!IsInstance()) return;
  for (const auto& [type, entry] : uiParticlePoolDictionary)
    for (int i = 0; i < entry.Amount; ++i) Create(type);
}

// Copies are made under the manager and so count as free at once. A type without a template is
// logged and gives null.
MenuParticleManager::Particle MenuParticleManager::Create(MenuParticleType particleType) {
  const auto entry = uiParticlePoolDictionary.find(particleType);
  if (entry == uiParticlePoolDictionary.end()) {
    Log::Error("There is no menu particle of type {}", Engine::EnumName(particleType));
    return nullptr;
  }
  return _particlePoolContents[particleType].emplace_back(MakePooledCopy(*entry->second.UIParticle, GetObject()));
}

MenuParticleManager::Particle MenuParticleManager::GetUIParticleFromPool(MenuParticleType particleType,
                                                                         Object& parent) {
  if (!Instance()) return nullptr;
  std::vector<Particle>& pool = Instance()->_particlePoolContents[particleType];
  std::erase(pool, nullptr);  // destroyed together with a screen that had borrowed them
  // A particle that is taken but not played yet is inactive too, so only its parent tells that it is free.
  const auto free = std::ranges::find_if(
      pool, [](const Particle& each) { return each->GetObject().Parent() == &Instance()->GetObject(); });
  // The pool grows when all its copies are lent out. The reference is copied, as later additions
  // may move the vector's elements.
  const Particle particle = free != pool.end() ? *free : Instance()->Create(particleType);
  if (!particle) return nullptr;
  particle->GetObject().SetParent(&parent, false);
  particle->GetTransform().SetLocalPosition({});
  return particle;
}

void MenuParticleManager::ReturnUIParticleToPool(const Particle& particle) {
  if (!particle || !Instance()) return;
  particle->StopAndClear();
  particle->GetObject().SetActive(false);
  // This is the step that frees the particle, so it comes after stopping and hiding it.
  particle->GetObject().SetParent(&Instance()->GetObject(), false);
}

void MenuParticleManager::PlayParticleAtPosition(MenuParticleType particleType, Object& parent, float delay,
                                                 const Action<Particle>& onComplete, int groupId,
                                                 bool fireCallBackWhenGroupIdKill) {
  PlayParticleAtPosition(particleType, parent, parent.GetTransform().Position(), delay, onComplete, groupId,
                         fireCallBackWhenGroupIdKill);
}

void MenuParticleManager::PlayParticleAtPosition(MenuParticleType particleType, Object& parent, Vec3 position,
                                                 float delay, const Action<Particle>& onComplete, int groupId,
                                                 bool fireCallBackWhenGroupIdKill) {
  const Particle particle = GetUIParticleFromPool(particleType, parent);
  if (!particle) return;
  Game::Common::PlayAtPosition(*particle, position);
  // Only a negative delay is replaced: a longest lifetime of 1.2 gives 1.3, while a delay of 0
  // stays 0. The extra 0.1 lets the last particles vanish before the return.
  if (delay < 0) delay = Game::Common::GetLongestLifetime(*particle) + 0.1f;
  const Action<> finish(Instance().Get(), [particle, onComplete] {
    // If there is no live callback to take the particle, it goes back to the pool here and isn't
    // lost.
    if (onComplete.IsAlive())
      onComplete(particle);
    else
      ReturnUIParticleToPool(particle);
  });
  Game::Common::Utils::DelayedCall(delay, finish, groupId, fireCallBackWhenGroupIdKill);
}

}  // namespace UI::MenuRewards
