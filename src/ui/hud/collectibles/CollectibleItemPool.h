#pragma once
#include "engine/objects/Pool.h"
#include "foundation/Names.h"

// A pool of flying items, which are copies of a template below one container. It starts with `size` idle items and
// keeps at most `maxSize`.
template <class T>
class CollectibleItemPool : public Engine::Pool<T> {
 public:
  CollectibleItemPool(Ref<T> sourceObject, Ref<Object> container, int size, int maxSize)
      : Engine::Pool<T>({.Create = [=]() -> T& { return CreatePooledItem(*sourceObject, *container); },
                         .Return = [](T& item) { item.OnReturnToPool(); },
                         .Destroy = [](T& item) { item.GetObject().Destroy(); }},
                        size, maxSize) {
    this->Fill(size);
  }

 private:
  static T& CreatePooledItem(const T& sourceObject, Object& container) {
    Object& copy = sourceObject.GetObject().Copy(&container);
    copy.SetLayer(container.Layer(), true);
    T& item = *copy.Get<T>();
    item.OnCreatedFromPool();
    return item;
  }
};
