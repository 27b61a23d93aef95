#pragma once
#include <vector>

#include "board/pool/APoolable.h"
#include "engine/objects/Pool.h"

// Helpers shared by the object pools and the skeleton pools.

// The copy stays inactive until it is taken, so that it subscribes to events only when it is used.
template <class T>
T& CreateInactiveCopy(T& prototype, Object* parent) {
  return *prototype.GetObject().CopyWith(parent, [](Object& object) { object.SetActive(false); }).template Get<T>();
}

template <class T>
void TopUp(Engine::Pool<T>& pool, const PoolInformation& needed) {
  if (pool.IdleCount() < needed.initialGenerationCount) pool.Fill(needed.initialGenerationCount);
}

// `giveBack` removes each object from the list. The loop is bounded because a return may start another flight.
template <class T>
void ReturnAll(std::vector<Ref<T>>& active, void (*giveBack)(T&)) {
  constexpr int mostAtOnce = 999;
  for (int returned = 0; !active.empty() && returned < mostAtOnce; ++returned) {
    if (active.front())
      giveBack(*active.front());
    else
      active.erase(active.begin());
  }
}
