#pragma once
#include <cstring>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>

#include "engine/base/Life.h"

namespace Engine {

// The parameter type that a callback uses for T: small trivially copyable types by value, all others by const
// reference.
template <class T>
struct PassedAs {
  using Type = std::conditional_t<std::is_trivially_copyable_v<T> && sizeof(T) <= 16, T, const T&>;
};
template <class T>
struct PassedAs<T&> {  // T may be an incomplete type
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

  void MakePersistent() { _use = 0; }
  explicit operator bool() const { return _call != nullptr; }
  bool IsAlive() const { return _life->Generation == _generation && (_use == 0 || _life->Use == _use); }
  bool Equals(const AnyAction& other) const;

 protected:
  template <class...>
  friend class Action;
  static constexpr std::size_t InlineCapacity = 32;

  void SetOwner(const Tracked* owner);
  void StoreOnHeap(void* callable, void (*destroy)(void*));
  void* Storage() const { return _shared ? _shared.get() : const_cast<std::byte*>(_inline); }

  void (*_call)() = nullptr;
  const Life* _life = &Always;
  std::uint64_t _generation = 0;  // matches no Life until a callback is stored
  std::uint32_t _use = 0;
  alignas(void*) std::byte _inline[InlineCapacity] = {};
  std::shared_ptr<void> _shared;
};

// A callback that may outlive the call that created it. It belongs to an owner and does nothing once the owner is
// destroyed or, for a pooled owner, taken from its pool again. Two actions are equal when owner and method are equal.
template <class... Args>
class Action : public AnyAction {
 public:
  Action() = default;
  Action(std::nullptr_t) {}

  template <class Owner, class F>
  requires std::is_convertible_v<Owner*, const Tracked*> Action(Owner* owner, F f) {
    SetOwner(owner);
    if constexpr (std::is_member_function_pointer_v<F>)
      Store(Method<Owner, F>{owner, f});
    else
      Store(std::move(f));
  }

  // Creates an action without an owner from a plain function or a lambda that captures nothing.
  template <class F>
  requires(std::is_convertible_v<F, void (*)(Args...)> || std::is_convertible_v<F, void (*)(Passed<Args>...)> ||
           (std::is_empty_v<F> && std::is_invocable_v<F, Args...>)) Action(F f) {
    Store(f);
  }

  // Creates an action that stays alive when its pooled owner is reused. Use it for listeners that are added only once.
  template <class Owner, class F>
  static Action Persistent(Owner* owner, F f) {
    Action action(owner, std::move(f));
    action.MakePersistent();
    return action;
  }

  void operator()(Passed<Args>... args) const { Call(*this, args...); }
  // Calls a type-erased action, which must have been created as an Action with these argument types.
  static void Call(const AnyAction& action, Passed<Args>... args) {
    if (action.IsAlive()) reinterpret_cast<Caller>(action._call)(action.Storage(), args...);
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
    const Caller call = [](void* storage, Passed<Args>... args) {
      F& f = *static_cast<F*>(storage);
      if constexpr (std::is_invocable_v<F&, Passed<Args>...>)
        f(args...);
      else
        f();
    };
    _call = reinterpret_cast<void (*)()>(call);
    if constexpr (std::is_empty_v<F>) {
      // A stateless callable needs no storage, and all of its instances are equal.
    } else if constexpr (std::is_trivially_copyable_v<F> && sizeof(F) <= InlineCapacity &&
                         alignof(F) <= alignof(void*)) {
      new (_inline) F(f);
    } else {
      StoreOnHeap(new F(std::move(f)), [](void* callable) { delete static_cast<F*>(callable); });
    }
  }
};

}  // namespace Engine
