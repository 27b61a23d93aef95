#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/frame/Loop.h"
#include "engine/objects/Object.h"

namespace Engine {

// Owns the object tree of a loop and calls the hooks of its components.
class Objects : public Service {
 public:
  explicit Objects(Loop& loop);
  ~Objects() override;

  static Objects& Current() { return Loop::Of<Objects>(); }

  Object& Root() { return *_root; }
  // The parent of objects that are created without one.
  Object& Home() { return _home ? *_home : *_root; }
  void SetHome(Object* home) { _home = home; }

  void Pause(bool paused);
  void ChangeFocus(bool focused);
  void Quit();

 private:
  friend class Component;
  friend class Object;

  // The components that have a given hook, sorted by order value, then by creation.
  class HookList {
   public:
    void Add(Component* component);
    void Remove(Component* component);
    template <class F>
    void Call(F hook);

   private:
    std::vector<Component*> _components;
    std::vector<Component*> _calling;
  };

  void RunHooks();
  void RunStarted();
  void FreeDestroyed();
  void DestroyAll();
  void AddToHookLists(Component& component);
  void RemoveFromHookLists(Component& component);
  template <class F>
  void CallAll(F hook);

  std::unique_ptr<Object> _root;
  Ref<Object> _home;
  HookList _frame, _late;
  std::vector<Component*> _toStart, _starting;
  std::vector<Ref<Object>> _toDestroy;
  std::vector<std::unique_ptr<Object>> _destroyed;
  std::vector<std::unique_ptr<Component>> _destroyedComponents;
  std::uint64_t _nextSerial = 0;
};

}  // namespace Engine
