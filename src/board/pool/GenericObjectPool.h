/*
 * Hands out copies of a template from a queue and makes another when the queue is empty. Init has
 * to come before Get, since it supplies the template to copy; returned objects are deactivated and
 * reused in the order of their return.
 */
#pragma once
#include <deque>

#include "engine/objects/Object.h"
#include "foundation/Names.h"

// A first-in, first-out pool of copies of one template.
template <class T>
class GenericObjectPool {
 public:
  void Init(Object& parentTransform, T& objectTemplate, int initialPoolSize) {
    _parentTransform = parentTransform;
    _template = objectTemplate;
    _initialPoolSize = initialPoolSize;
    AddObjects(_initialPoolSize);
  }

  T& Get() {
    if (_objectsQueue.empty()) AddObjects(1);
    T& object = *_objectsQueue.front();
    _objectsQueue.pop_front();
    // Detaches the object from the pool's parent. ReturnToPool does not attach it again.
    object.GetObject().SetParent(nullptr);
    object.GetObject().SetActive(true);
    return object;
  }
  T& Get(Vec3 position, Quaternion rotation) {
    T& object = Get();
    object.GetTransform().SetPosition(position);
    object.GetTransform().SetRotation(rotation);
    return object;
  }

  void AddObjects(int count) {
    for (int i = 0; i < count; ++i) {
      Object& object = _template->GetObject().Copy(_parentTransform.Get());
      T& made = *object.template Get<T>();
      // The index keeps counting over later calls, so names do not repeat within one pool.
      object.SetName(Format("{}_{}", made.Type().Name, _creationIndex++));
      ReturnToPool(made);
    }
  }

  void ReturnToPool(T& object) {
    object.GetObject().SetActive(false);
    _objectsQueue.emplace_back(object);
  }

 private:
  Ref<Object> _parentTransform;
  Ref<T> _template;
  int _initialPoolSize = 0;
  int _creationIndex = 0;
  std::deque<Ref<T>> _objectsQueue;
};
