/*
 * Drives the component hooks of a loop and frees what was destroyed. An enabled component with a
 * start, frame or late hook first waits in _toStart; RunStarted starts it and enters it in the
 * sorted lists that RunHooks and the late phase call. Ended objects and components are kept until
 * FreeDestroyed, so raw pointers held by these lists stay valid during the frame.
 */
#include "engine/objects/Objects.h"

#include <algorithm>
#include <tuple>

#include "engine/objects/Routines.h"

namespace Engine {

namespace {
bool ComesBefore(int orderA, std::uint64_t serialA, int orderB, std::uint64_t serialB) {
  return orderA != orderB ? orderA < orderB : serialA < serialB;
}
}  // namespace

Objects::Objects(Loop& loop) : Service(loop) {
  loop.Get<Routines>();  // created first, so that it outlives the objects that own routines
  _root = std::unique_ptr<Object>(new Object("", nullptr));
  // The root has no parent, so RefreshActive could never make it active.
  _root->_isCreated = _root->_activeInHierarchy = true;
  loop.In(Phase::Hooks).Add(this, &Objects::RunHooks);
  loop.In(Phase::Late).Add(this, [this] { _late.Call([](Component& c) { c.OnLate(); }); });
  loop.In(Phase::Destroy).Add(this, &Objects::FreeDestroyed);
  loop.Closing.Add(this, &Objects::DestroyAll);
}

Objects::~Objects() = default;

void Objects::DestroyAll() {
  // Goes backwards and checks the count again, because a hook may destroy further children of the
  // root.
  for (int i = _root->ChildCount(); i-- > 0;)
    if (i < _root->ChildCount()) _root->Child(i).DestroyNow();
  _destroyed.clear();
  _destroyedComponents.clear();
}

void Objects::HookList::Add(Component* component) {
  const auto at = std::lower_bound(_components.begin(), _components.end(), component, [](Component* a, Component* b) {
    return ComesBefore(a->_type->Order, a->_serial, b->_type->Order, b->_serial);
  });
  _components.insert(at, component);
}

void Objects::HookList::Remove(Component* component) {
  // Finds the entry by the same order and serial that placed it, so neither may change while a
  // component is listed.
  const auto at = std::lower_bound(_components.begin(), _components.end(), component, [](Component* a, Component* b) {
    return ComesBefore(a->_type->Order, a->_serial, b->_type->Order, b->_serial);
  });
  if (at != _components.end() && *at == component) _components.erase(at);
}

template <class F>
void Objects::HookList::Call(F hook) {
  // Hooks may change _components during the loop. A component added meanwhile waits for the next
  // call, and one disabled meanwhile is skipped.
  _calling = _components;  // the pointers stay valid: destroyed components are freed at the end of the frame
  for (Component* component : _calling)
    if (component->_enabled) Guarded([&] { hook(*component); });
}

void Objects::AddToHookLists(Component& component) {
  if (!component._type->Hooks) return;
  if (component._started) {
    if (component._type->Hooks & Component::FrameHook) _frame.Add(&component);
    if (component._type->Hooks & Component::LateHook) _late.Add(&component);
  } else if (!component._waitsForStart) {
    // The flag keeps a component that is switched off and on again before its start from being
    // queued twice.
    component._waitsForStart = true;
    _toStart.push_back(&component);
  }
}

void Objects::RemoveFromHookLists(Component& component) {
  // A component that has not started is in neither list. If it is still in _toStart, RunStarted
  // skips it.
  if (!component._started) return;
  if (component._type->Hooks & Component::FrameHook) _frame.Remove(&component);
  if (component._type->Hooks & Component::LateHook) _late.Remove(&component);
}

void Objects::RunStarted() {
  // Repeats until the queue stays empty, so a component enabled by an OnStarted hook also starts
  // before this frame's OnFrame calls.
  while (!_toStart.empty()) {
    _starting.swap(_toStart);
    std::sort(_starting.begin(), _starting.end(), [](Component* a, Component* b) {
      return ComesBefore(a->_type->Order, a->_serial, b->_type->Order, b->_serial);
    });
    for (Component* component : _starting) {
      component->_waitsForStart = false;
      if (!component->_enabled) continue;  // it is queued again when it is enabled
      // Must precede AddToHookLists, which would otherwise queue the component again. Listing it
      // before OnStarted lets that hook disable it and have it removed properly.
      component->_started = true;
      AddToHookLists(*component);
      Guarded([component] { component->OnStarted(); });
    }
    _starting.clear();
  }
}

void Objects::RunHooks() {
  RunStarted();
  _frame.Call([](Component& c) { c.OnFrame(); });
}

void Objects::FreeDestroyed() {
  // Runs by index because hooks may queue more objects, which are then destroyed in the same pass.
  for (std::size_t i = 0; i < _toDestroy.size(); ++i)
    if (Object* object = _toDestroy[i].Get()) object->DestroyNow();
  _toDestroy.clear();
  if (_destroyed.empty() && _destroyedComponents.empty()) return;
  // These are raw pointers, so ended components must leave the queue before their memory is freed.
  std::erase_if(_toStart, [](Component* component) { return component->HasEnded(); });
  _destroyed.clear();
  _destroyedComponents.clear();
}

// Reaches every created component, even disabled ones or those on inactive objects. The list is
// complete before the first hook runs, so hooks may change the tree.
template <class F>
void Objects::CallAll(F hook) {
  // There are tens of thousands, so the values to sort by lie in the list itself.
  std::vector<std::tuple<int, std::uint64_t, Component*>> all;
  const auto collect = [&all](const Object& object, const auto& self) -> void {
    for (const auto& component : object._components)
      if (component->_isCreated) all.emplace_back(component->_type->Order, component->_serial, component.get());
    for (const auto& child : object._children) self(*child, self);
  };
  collect(*_root, collect);
  // Sorts by order, then by serial. Serials are unique, so the pointers are never compared.
  std::sort(all.begin(), all.end());
  for (const auto& [order, serial, component] : all)
    if (!component->HasEnded()) Guarded([&] { hook(*component); });
}

void Objects::Pause(bool paused) {
  CallAll([paused](Component& c) { c.OnPaused(paused); });
}
void Objects::ChangeFocus(bool focused) {
  CallAll([focused](Component& c) { c.OnFocusChanged(focused); });
}
void Objects::Quit() {
  CallAll([](Component& c) { c.OnQuit(); });
}

}  // namespace Engine
