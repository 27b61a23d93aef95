#pragma once
#include <functional>
#include <stdexcept>
#include <type_traits>

#include "engine/base/Life.h"

namespace Engine {

// Thrown when a null Ref is dereferenced.
class EmptyReference : public std::logic_error {
 public:
  using std::logic_error::logic_error;
};

[[noreturn]] void ThrowEmptyReference(const char* where);

// A weak reference. It becomes null when its target is destroyed; dereferencing a null Ref throws EmptyReference.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : _target(target) {
    if (target) Track(target);
  }
  Ref(T& target) : Ref(&target) {}
  template <class U>
  requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Ref(const Ref<U>& other)
      : _target(other._target), _life(other._life), _generation(other._generation) {}

  T* Get() const { return _life && _life->Generation == _generation ? _target : nullptr; }
  explicit operator bool() const { return Get() != nullptr; }
  T* operator->() const { return &GetOrThrow(); }
  T& operator*() const { return GetOrThrow(); }

  friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a.Get(); }

 private:
  template <class U>
  friend class Ref;

  T& GetOrThrow() const {
    T* target = Get();
    if (!target) [[unlikely]]
      ThrowEmptyReference(__PRETTY_FUNCTION__);
    return *target;
  }

  void Track(T* target) {
    const Tracked* tracked;
    if constexpr (std::is_convertible_v<T*, const Tracked*>)
      tracked = target;
    else
      tracked = dynamic_cast<const Tracked*>(target);  // T is an interface that does not derive from Tracked
    if (!tracked) ThrowEmptyReference("an object that is not tracked");
    _life = tracked->GetLife();
    _generation = _life->Generation;
  }

  T* _target = nullptr;
  const Life* _life = nullptr;
  std::uint64_t _generation = 0;
};

// A reference to a number or flag through a getter and a setter. Timers use it for the value they count.
template <class T>
requires std::is_arithmetic_v<T>
class Ref<T> {
 public:
  Ref() = default;
  Ref(std::function<T()> get, std::function<void(T)> set) : _get(std::move(get)), _set(std::move(set)) {}
  explicit operator bool() const { return static_cast<bool>(_get); }
  T Get() const { return _get(); }
  void Set(T value) const { _set(value); }

 private:
  std::function<T()> _get;
  std::function<void(T)> _set;
};

}  // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
  std::size_t operator()(const Engine::Ref<T>& ref) const { return std::hash<T*>()(ref.Get()); }
};
