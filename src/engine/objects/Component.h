#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/objects/Routine.h"

namespace Engine {

class Component;
class CopyMap;
class Object;
class Transform;
struct RecordDescription;

// Run-time type information for one component class.
struct ComponentType {
  std::string Name;  // the name used in template files; empty until registered
  int Order = 0;
  std::uint8_t Hooks = 0;
  std::unique_ptr<Component> (*Make)() = nullptr;
  // Set when the class is registered with its described fields.
  const RecordDescription* Fields = nullptr;
  void (*CopyFields)(const Component& from, Component& to, const CopyMap& map) = nullptr;
};

template <class T>
ComponentType& TypeOf();

// The base class of behaviour attached to an Object. The engine calls the hooks that a subclass overrides; an exception
// in a hook is logged and aborts only that call.
class Component : public Tracked {
 public:
  enum Hook : std::uint8_t { StartedHook = 1, FrameHook = 2, LateHook = 4 };

  virtual void OnCreated() {}  // after all fields of the tree are set; also on an inactive object
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}
  virtual void OnStarted() {}  // once, before the first OnFrame
  virtual void OnFrame() {}
  virtual void OnLate() {}  // after this frame's animations, tweens and routines
  virtual void OnDestroyed() {}
  virtual void OnPaused(bool) {}
  virtual void OnFocusChanged(bool) {}
  virtual void OnQuit() {}

  Object& GetObject() const { return *_object; }
  Transform& GetTransform() const;
  const ComponentType& Type() const { return *_type; }

  bool IsOn() const { return _on; }
  void SetOn(bool on);
  bool IsEnabled() const { return _enabled; }  // it is on and its object is active in the hierarchy
  void Destroy();                              // immediately destroys only this component

  // Starts a coroutine, which runs immediately up to its first wait. It stops when the component is destroyed or its
  // object becomes inactive.
  Routine StartRoutine(Task<> task);
  template <class F>
  requires std::is_invocable_r_v<Task<>, F&> Routine
  StartRoutine(F f) {  // keeps the lambda alive as long as its routine
    auto kept = std::make_shared<F>(std::move(f));
    return StartRoutine((*kept)(), kept);
  }
  void StopRoutines();

 protected:
  // Called before OnEnabled and after OnDisabled. Engine base classes override this one, so that their subclasses can
  // override those hooks freely.
  virtual void OnSwitched(bool) {}

 private:
  friend class Object;
  friend class Objects;
  friend class Routines;
  friend class CopyMap;

  Routine StartRoutine(Task<> task, std::shared_ptr<void> kept);
  void RefreshEnabled();

  Object* _object = nullptr;
  const ComponentType* _type = nullptr;
  std::uint64_t _serial = 0;
  bool _on = true, _enabled = false, _started = false, _isCreated = false, _waitsForStart = false, _hasRoutines = false;
  mutable Component* _copy = nullptr;
};

template <class T>
ComponentType& TypeOf() {
  static ComponentType type = [] {
    ComponentType made;
    if constexpr (requires { T::Order; }) made.Order = T::Order;
    if constexpr (!std::is_same_v<decltype(&T::OnStarted), void (Component::*)()>) made.Hooks |= Component::StartedHook;
    if constexpr (!std::is_same_v<decltype(&T::OnFrame), void (Component::*)()>) made.Hooks |= Component::FrameHook;
    if constexpr (!std::is_same_v<decltype(&T::OnLate), void (Component::*)()>) made.Hooks |= Component::LateHook;
    if constexpr (!std::is_abstract_v<T>)
      made.Make = []() -> std::unique_ptr<Component> { return std::unique_ptr<Component>(new T()); };
    return made;
  }();
  return type;
}

}  // namespace Engine
