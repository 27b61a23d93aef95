#pragma once
#include <memory>
#include <vector>

#include "engine/base/Action.h"
#include "engine/base/Guard.h"

namespace Engine {

// Names one entry of a listener list, so that it can be ended.
struct Subscription {
  std::uint64_t Id = 0;
};

std::uint64_t NextSubscriptionId();

// An ordered list of listeners. A dispatch calls the list as it stood at its start and leaves out owners that were
// destroyed meanwhile; it allocates nothing.
template <class... Args>
class Event {
 public:
  Subscription Add(Action<Args...> action) {
    if (!action) return {};
    Entries& entries = Own();
    std::erase_if(entries, [](const Entry& e) { return !e.Listener.IsAlive(); });
    entries.push_back({std::move(action), NextSubscriptionId()});
    return {entries.back().Id};
  }

  template <class Owner, class F>
  Subscription Add(Owner* owner, F f) {
    return Add(Action<Args...>(owner, std::move(f)));
  }

  // Takes away the last equal entry.
  bool Remove(const Action<Args...>& action) {
    return RemoveLast([&](const Entry& e) { return e.Listener == action; });
  }
  template <class Owner, class F>
  bool Remove(Owner* owner, F f) {
    return Remove(Action<Args...>(owner, std::move(f)));
  }
  bool Remove(Subscription subscription) {
    return RemoveLast([&](const Entry& e) { return e.Id == subscription.Id; });
  }

  void Clear() { _entries.reset(); }
  bool IsEmpty() const { return Count() == 0; }
  std::size_t Count() const {
    std::size_t count = 0;
    if (_entries)
      for (const Entry& e : *_entries) count += e.Listener.IsAlive();
    return count;
  }

  // An error in a listener is logged and ends that listener only.
  void Raise(Passed<Args>... args) const {
    if (!_entries) return;
    const auto entries = _entries;
    for (const Entry& e : *entries) Guarded([&] { e.Listener(args...); });
  }

  // An error in a listener ends the dispatch and reaches the sender.
  void Dispatch(Passed<Args>... args) const {
    if (!_entries) return;
    const auto entries = _entries;
    for (const Entry& e : *entries) e.Listener(args...);
  }

 private:
  struct Entry {
    Action<Args...> Listener;
    std::uint64_t Id;
  };
  using Entries = std::vector<Entry>;

  // A list that a dispatch is walking stays as it is; changes go to a copy.
  Entries& Own() {
    if (!_entries)
      _entries = std::make_shared<Entries>();
    else if (_entries.use_count() > 1)
      _entries = std::make_shared<Entries>(*_entries);
    return *_entries;
  }

  template <class Test>
  bool RemoveLast(Test test) {
    if (!_entries) return false;
    for (std::size_t i = _entries->size(); i-- > 0;) {
      if (!test((*_entries)[i])) continue;
      Entries& entries = Own();
      entries.erase(entries.begin() + static_cast<std::ptrdiff_t>(i));
      return true;
    }
    return false;
  }

  std::shared_ptr<Entries> _entries;
};

}  // namespace Engine
