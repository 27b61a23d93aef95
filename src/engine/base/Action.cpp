/*
 * Implements the parts of AnyAction that need no argument types: copying, comparing, binding to an
 * owner and heap storage, which copies share.
 */
#include "engine/base/Action.h"

namespace Engine {

AnyAction::AnyAction(const AnyAction&) = default;
AnyAction::AnyAction(AnyAction&&) noexcept = default;
AnyAction& AnyAction::operator=(const AnyAction&) = default;
AnyAction& AnyAction::operator=(AnyAction&&) noexcept = default;
AnyAction::~AnyAction() = default;

bool AnyAction::Equals(const AnyAction& other) const {
  return _call == other._call && _life == other._life && _generation == other._generation && _shared == other._shared &&
         std::memcmp(_inline, other._inline, sizeof(_inline)) == 0;
}

void AnyAction::SetOwner(const Tracked* owner) {
  // Without an owner, _life stays at Always, and Store then takes over its generation.
  if (!owner) return;
  _life = owner->GetLife();
  _generation = _life->Generation;
  _use = _life->Use;
}

void AnyAction::StoreOnHeap(void* callable, void (*destroy)(void*)) { _shared.reset(callable, destroy); }

}  // namespace Engine
