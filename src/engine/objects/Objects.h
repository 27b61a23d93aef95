#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/frame/Loop.h"
#include "engine/objects/Object.h"

namespace Engine {

// Everything that lives in a loop: the tree of objects, and the lists by which their hooks run.
class Objects : public Service {
 public:
  explicit Objects(Loop& loop);
  ~Objects() override;

  static Objects& Current() { return Loop::Of<Objects>(); }

  Object& Root() { return *_root; }
  // Where objects without a parent go.
  Object& Home() { return _home ? *_home : *_root; }
  void SetHome(Object* home) { _home = home; }

  Object* FindByTag(std::string_view tag) const;  // active ones only

  void Pause(bool paused);
  void ChangeFocus(bool focused);
  void Quit();

 private:
  friend class Component;
  friend class Object;

  // Sorted by order value, then by creation.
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
  void Join(Component& component);
  void Leave(Component& component);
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
