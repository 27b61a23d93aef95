#pragma once
#include <vector>

#include "board/pool/APoolable.h"
#include "engine/objects/Pool.h"

// What the pools of objects and of figures have in common.

// It sleeps until it is taken, so that what it listens to begins with its use.
template <class T>
T& CopyAsleep(T& prototype, Object* parent) {
  return *prototype.GetObject().CopyWith(parent, [](Object& object) { object.SetActive(false); }).template Get<T>();
}

template <class T>
void TopUp(Engine::Pool<T>& pool, const PoolInformation& needed) {
  if (pool.IdleCount() < needed.initialGenerationCount) pool.Fill(needed.initialGenerationCount);
}

// `giveBack` takes each one off the list. There is a limit, since a return may set off the next flight.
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
