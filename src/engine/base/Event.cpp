/*
 * Keeps the listeners in a shared vector that a dispatch holds on to while it runs. Adding and
 * removing go through MutableEntries, which copies the vector if anyone else holds it.
 */
#include "engine/base/Event.h"

namespace Engine {

// Copy on write: a list that a dispatch is iterating over must not change.
AnyEvent::Entries& AnyEvent::MutableEntries() {
  if (!_entries)
    _entries = std::make_shared<Entries>();
  else if (_entries.use_count() > 1)
    _entries = std::make_shared<Entries>(*_entries);
  return *_entries;
}

template <class Test>
bool AnyEvent::RemoveLast(Test test) {
  if (!_entries) return false;
  // Searches the shared list first, so a miss copies nothing. The index stays valid when
  // MutableEntries swaps the vector, where an iterator would not.
  for (std::size_t i = _entries->size(); i-- > 0;) {
    if (!test((*_entries)[i])) continue;
    Entries& entries = MutableEntries();
    entries.erase(entries.begin() + static_cast<std::ptrdiff_t>(i));
    return true;
  }
  return false;
}

Subscription AnyEvent::AddAny(AnyAction&& action) {
  if (!action) return {};
  Entries& entries = MutableEntries();
  // Listeners whose owner has died are dropped here, so the list does not grow with them.
  std::erase_if(entries, [](const Entry& e) { return !e.Listener.IsAlive(); });
  entries.push_back({std::move(action), NextSubscriptionId()});
  return {entries.back().Id};
}

bool AnyEvent::RemoveAny(const AnyAction& action) {
  return RemoveLast([&](const Entry& e) { return e.Listener.Equals(action); });
}

bool AnyEvent::Remove(Subscription subscription) {
  return RemoveLast([&](const Entry& e) { return e.Id == subscription.Id; });
}

// Drops only this event's pointer. A running dispatch holds its own and still goes through its
// list.
void AnyEvent::Clear() { _entries.reset(); }

std::size_t AnyEvent::Count() const {
  std::size_t count = 0;
  if (_entries)
    for (const Entry& e : *_entries) count += e.Listener.IsAlive();
  return count;
}

}  // namespace Engine
