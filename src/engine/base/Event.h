#pragma once
#include <memory>
#include <vector>

#include "engine/base/Action.h"
#include "engine/base/Guard.h"

namespace Engine {

// A handle to one listener of an event, used to remove that listener.
struct Subscription {
  std::uint64_t Id = 0;
};

std::uint64_t NextSubscriptionId();

// The listener list of Event, which does not depend on its argument types and so is compiled only once.
class AnyEvent {
 public:
  bool Remove(Subscription subscription);
  void Clear();
  bool IsEmpty() const { return Count() == 0; }
  std::size_t Count() const;

 protected:
  struct Entry {
    AnyAction Listener;
    std::uint64_t Id;
  };
  using Entries = std::vector<Entry>;

  Subscription AddAny(AnyAction&& action);
  bool RemoveAny(const AnyAction& action);

  std::shared_ptr<Entries> _entries;

 private:
  Entries& MutableEntries();
  template <class Test>
  bool RemoveLast(Test test);
};

// An ordered list of listeners. A dispatch calls the listeners that were in the list when it started, skips those whose
// owner was destroyed meanwhile, and does not allocate.
template <class... Args>
class Event : public AnyEvent {
 public:
  Subscription Add(Action<Args...> action) { return AddAny(std::move(action)); }
  template <class Owner, class F>
  Subscription Add(Owner* owner, F f) {
    return AddAny(Action<Args...>(owner, std::move(f)));
  }

  // Removes the last matching listener.
  using AnyEvent::Remove;
  bool Remove(const Action<Args...>& action) { return RemoveAny(action); }
  template <class Owner, class F>
  bool Remove(Owner* owner, F f) {
    return RemoveAny(Action<Args...>(owner, std::move(f)));
  }

  // Calls all listeners. An exception in one is logged, and the remaining listeners are still called.
  void Raise(Passed<Args>... args) const {
    if (!_entries) return;
    const auto entries = _entries;
    for (const Entry& e : *entries) Guarded([&] { Action<Args...>::Call(e.Listener, args...); });
  }

  // Calls all listeners. An exception in one stops the dispatch and propagates to the caller.
  void Dispatch(Passed<Args>... args) const {
    if (!_entries) return;
    const auto entries = _entries;
    for (const Entry& e : *entries) Action<Args...>::Call(e.Listener, args...);
  }
};

}  // namespace Engine
