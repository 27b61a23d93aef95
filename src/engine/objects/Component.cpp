/*
 * Switches components on and off, ends them, and starts or stops their routines. SetOn, Destroy
 * and the owning object all go through RefreshEnabled, which works out the wanted state and calls
 * hooks only when it differs from _enabled.
 */
#include "engine/objects/Component.h"

#include <utility>

#include "engine/objects/Objects.h"
#include "engine/objects/Routines.h"

namespace Engine {

Transform& Component::GetTransform() const { return _object->GetTransform(); }

void Component::SetOn(bool on) {
  if (_on == on) return;
  _on = on;
  RefreshEnabled();
}

void Component::RefreshEnabled() {
  const bool enabled = _isCreated && _on && _object->IsActive() && !HasEnded();
  if (_enabled == enabled) return;
  // Set before the hooks run, so that a hook leading back here compares with the new state.
  _enabled = enabled;
  if (enabled) {
    Objects::Current().AddToHookLists(*this);
    Guarded([this] { OnSwitched(true); });
    Guarded([this] { OnEnabled(); });
  } else {
    Objects::Current().RemoveFromHookLists(*this);
    Guarded([this] { OnDisabled(); });
    Guarded([this] { OnSwitched(false); });
  }
}

void Component::Destroy() {
  if (HasEnded()) return;
  _on = false;
  RefreshEnabled();
  // Clearing the flag first keeps OnDestroyed from running twice if the hook calls Destroy again.
  if (std::exchange(_isCreated, false)) Guarded([this] { OnDestroyed(); });
  StopRoutines();
  EndLife();
  auto& siblings = _object->_components;
  const auto at = std::find_if(siblings.begin(), siblings.end(), [this](const auto& c) { return c.get() == this; });
  if (at == siblings.end()) return;
  // Its memory is kept until FreeDestroyed, because callers and the list being called may still
  // hold the pointer.
  Objects::Current()._destroyedComponents.push_back(std::move(*at));
  siblings.erase(at);
}

// While the OnCreated hooks of a tree run, its objects are not active yet but must be able to start routines.
static bool IsOrBecomesActive(const Object& object) {
  // Climbs while an object merely waits for its parent. A switched-off ancestor ends the climb
  // with false.
  const Object* at = &object;
  while (at && !at->IsActive() && at->IsSetActive()) at = at->Parent();
  return at && at->IsActive();
}

Routine Component::StartRoutine(Task<> task) { return StartRoutine(std::move(task), nullptr); }

Routine Component::StartRoutine(Task<> task, std::shared_ptr<void> kept) {
  if (HasEnded() || !IsOrBecomesActive(*_object)) return {};
  _hasRoutines = true;
  return Routines::Current().Start(this, std::move(task), std::move(kept));
}

void Component::StopRoutines() {
  if (!_hasRoutines) return;
  _hasRoutines = false;
  Routines::Current().StopAllOf(*this);
}

}  // namespace Engine
