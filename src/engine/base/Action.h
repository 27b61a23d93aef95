#pragma once
#include <cstring>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>

#include "engine/base/Life.h"

namespace Engine {

// How a value travels through a callback: small plain values by copy, all others without one.
template <class T>
struct PassedAs {
  using Type = std::conditional_t<std::is_trivially_copyable_v<T> && sizeof(T) <= 16, T, const T&>;
};
template <class T>
struct PassedAs<T&> {  // of a type that may not be known yet
  using Type = T&;
};
template <class T>
using Passed = typename PassedAs<T>::Type;

// The part of Action that does not depend on its argument types. It is no template, so it is compiled only once.
class AnyAction {
 public:
  AnyAction() = default;
  AnyAction(const AnyAction&);
  AnyAction(AnyAction&&) noexcept;
  AnyAction& operator=(const AnyAction&);
  AnyAction& operator=(AnyAction&&) noexcept;
  ~AnyAction();

  void MakeLasting() { _use = 0; }
  explicit operator bool() const { return _call != nullptr; }
  bool IsAlive() const { return _life->Generation == _generation && (_use == 0 || _life->Use == _use); }
  bool Equals(const AnyAction& other) const;

 protected:
  template <class...>
  friend class Action;
  static constexpr std::size_t Room = 32;

  void Own(const Tracked* owner);
  void Share(void* kept, void (*destroy)(void*));
  void* Place() const { return _shared ? _shared.get() : const_cast<std::byte*>(_inline); }

  void (*_call)() = nullptr;
  const Life* _life = &Always;
  std::uint64_t _generation = 0;  // of no life, until there is something to call
  std::uint32_t _use = 0;
  alignas(void*) std::byte _inline[Room] = {};
  std::shared_ptr<void> _shared;
};

// A callback that may outlive the call that made it. It belongs to an owner and does nothing once the owner is
// gone, or, for a pooled owner, once it is taken from its pool again. Equal owner and method make equal actions.
template <class... Args>
class Action : public AnyAction {
 public:
  Action() = default;
  Action(std::nullptr_t) {}

  template <class Owner, class F>
  requires std::is_convertible_v<Owner*, const Tracked*> Action(Owner* owner, F f) {
    Own(owner);
    if constexpr (std::is_member_function_pointer_v<F>)
      Store(Method<Owner, F>{owner, f});
    else
      Store(std::move(f));
  }

  // From a plain function or a lambda that captures nothing.
  template <class F>
  requires(std::is_convertible_v<F, void (*)(Args...)> || std::is_convertible_v<F, void (*)(Passed<Args>...)> ||
           (std::is_empty_v<F> && std::is_invocable_v<F, Args...>)) Action(F f) {
    Store(f);
  }

  // Survives the pooling of its owner, for what is built once and kept with it.
  template <class Owner, class F>
  static Action Lasting(Owner* owner, F f) {
    Action action(owner, std::move(f));
    action.MakeLasting();
    return action;
  }

  void operator()(Passed<Args>... args) const { Call(*this, args...); }
  // Of an action that was one of this kind.
  static void Call(const AnyAction& action, Passed<Args>... args) {
    if (action.IsAlive()) reinterpret_cast<Caller>(action._call)(action.Place(), args...);
  }

  friend bool operator==(const Action& a, const Action& b) { return a.Equals(b); }

 private:
  using Caller = void (*)(void*, Passed<Args>...);

  template <class Owner, class M>
  struct Method {
    Owner* Target;
    M Function;
    void operator()(Passed<Args>... args) const {
      if constexpr (std::is_invocable_v<M, Owner*, Passed<Args>...>)
        (Target->*Function)(args...);
      else
        (Target->*Function)();
    }
  };

  template <class F>
  void Store(F f) {
    if (_life == &Always) _generation = Always.Generation;
    const Caller call = [](void* place, Passed<Args>... args) {
      F& f = *static_cast<F*>(place);
      if constexpr (std::is_invocable_v<F&, Passed<Args>...>)
        f(args...);
      else
        f();
    };
    _call = reinterpret_cast<void (*)()>(call);
    if constexpr (std::is_empty_v<F>) {
      // nothing to keep, and nothing that could tell two of a kind apart
    } else if constexpr (std::is_trivially_copyable_v<F> && sizeof(F) <= Room && alignof(F) <= alignof(void*)) {
      new (_inline) F(f);
    } else {
      Share(new F(std::move(f)), [](void* kept) { delete static_cast<F*>(kept); });
    }
  }
};

}  // namespace Engine
