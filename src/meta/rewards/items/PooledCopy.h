#pragma once
#include <algorithm>
#include <vector>

#include "engine/objects/Object.h"
#include "foundation/Names.h"

// Copies the template of a pooled UI object under `parent`. The copy is inactive and on the render layer of its parent.
template <class T>
T& MakePooledCopy(const T& original, Object& parent) {
  Object& made = original.GetObject().CopyWith(&parent, [&parent](Object& copy) {
    copy.SetLayer(parent.Layer(), true);
    copy.SetActive(false);
  });
  return *made.Get<T>();
}

// Takes an item that is not in use, or adds one to the pool.
template <class T>
T& TakePooledCopy(std::vector<Ref<T>>& pool, const T& original, Object& parent) {
  const auto free = std::ranges::find_if(pool, [](const Ref<T>& item) { return !item->IsInUse; });
  T& taken = free == pool.end() ? *pool.emplace_back(MakePooledCopy(original, parent)) : **free;
  taken.IsInUse = true;
  return taken;
}
