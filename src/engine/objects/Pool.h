#pragma once
#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

namespace Engine {

// An object pool. The object returned last is taken first.
template <class T>
class Pool {
 public:
  struct Hooks {
    std::function<T&()> Create;
    std::function<void(T&)> Take, Return, Destroy;  // each is optional
  };

  // An object that is returned while `maxIdle` objects are idle is destroyed.
  explicit Pool(Hooks hooks, int capacity = 10, int maxIdle = 10000) : _hooks(std::move(hooks)), _maxIdle(maxIdle) {
    _idle.reserve(static_cast<std::size_t>(std::max(capacity, 0)));
  }

  T& Take() {
    T* taken = nullptr;
    while (!taken && !_idle.empty()) {  // an idle object may have been destroyed with its scene
      taken = _idle.back().Get();
      _idle.pop_back();
    }
    if (!taken) taken = &_hooks.Create();
    taken->BeginNewUse();
    Call(_hooks.Take, *taken);
    return *taken;
  }

  void Return(T& object) {
    if (std::find(_idle.rbegin(), _idle.rend(), &object) != _idle.rend()) {
      Log::Error("An object is returned to its pool twice");
      return;
    }
    Call(_hooks.Return, object);
    if (IdleCount() < _maxIdle)
      _idle.emplace_back(object);
    else
      Call(_hooks.Destroy, object);
  }

  // Prewarms the pool by taking and returning `count` objects, so the return hook also sees unused objects.
  void Fill(int count) {
    std::vector<T*> taken;
    for (int i = 0; i < count; ++i) taken.push_back(&Take());
    for (T* object : taken) Return(*object);
  }

  // Destroys the idle objects.
  void Clear() {
    for (const Ref<T>& object : std::exchange(_idle, {}))
      if (object) Call(_hooks.Destroy, *object);
  }

  int IdleCount() const { return static_cast<int>(_idle.size()); }

 private:
  static void Call(const std::function<void(T&)>& hook, T& object) {
    if (hook) hook(object);
  }

  Hooks _hooks;
  int _maxIdle;
  std::vector<Ref<T>> _idle;
};

}  // namespace Engine
