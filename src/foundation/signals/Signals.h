#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/Names.h"

// The interface of all signals.
class ISignal {
 public:
  virtual ~ISignal() = default;
  virtual const std::string& Hash() = 0;
};

// The part of a signal that does not depend on its payload: its name.
class ABaseSignal : public ISignal {
 public:
  // Whether a signal is nested in a class, which changes its name in Hash().
  enum class Inside { ANamespace, AClass };

  explicit ABaseSignal(Inside inside) : _inside(inside) {}
  ABaseSignal(const ABaseSignal&) = delete;
  ABaseSignal& operator=(const ABaseSignal&) = delete;

  // The full name of the class: "Game.Name", or "Game.Outer+Name" for one nested in a class.
  const std::string& Hash() final;

 protected:
  std::string _hash;

 private:
  Inside _inside;
};

// The base of all signal types. Each signal is a class of its own: struct LevelFinished : ASignal<bool> {};
// Objects are passed as Ref, screen properties as shared_ptr, and other records by reference.
template <class... Payload>
class ASignal : public ABaseSignal {
  static_assert(sizeof...(Payload) <= 5);

 public:
  explicit ASignal(Inside inside = Inside::ANamespace) : ABaseSignal(inside) {}

  // A listener that is added twice is called twice.
  void AddListener(const Action<Payload...>& handler) { callback.Add(handler); }
  template <class Owner, class F>
  void AddListener(Owner* owner, F handler) {
    callback.Add(owner, std::move(handler));
  }

  // Removes the last listener that equals the handler.
  void RemoveListener(const Action<Payload...>& handler) { callback.Remove(handler); }
  template <class Owner, class F>
  void RemoveListener(Owner* owner, F handler) {
    callback.Remove(owner, std::move(handler));
  }

  // Calls the current listeners immediately, in order. An exception ends the dispatch and reaches the caller.
  void Dispatch(Engine::Passed<Payload>... payload) const { callback.Dispatch(payload...); }

 private:
  Event<Payload...> callback;
};

// Holds the one instance of each signal type, which is created on first use.
class SignalHub {
 public:
  template <class T>
  const std::shared_ptr<ABaseSignal>& Find() {
    static const std::size_t index = _count++;
    if (index < _signals.size() && _signals[index]) [[likely]]
      return _signals[index];
    return Bind(index, new T());
  }

  // These only find signals that have no payload and whose instance exists already.
  void AddListenerToHash(std::string_view hash, const Action<>& handler);
  void RemoveListenerFromHash(std::string_view hash, const Action<>& handler);

  void ClearSignals();

 private:
  const std::shared_ptr<ABaseSignal>& Bind(std::size_t index, ABaseSignal* made);
  ASignal<>* GetSignalByHash(std::string_view hash) const;

  static inline std::size_t _count = 0;
  std::vector<std::shared_ptr<ABaseSignal>> _signals;  // by class
  std::vector<std::size_t> _order;                     // indices in creation order
};

// The global signal bus, for components that do not know each other: Signals::Get<LevelFinished>().Dispatch(true);
class Signals {
 public:
  template <class T>
  requires std::is_base_of_v<ABaseSignal, T>
  static T& Get() { return static_cast<T&>(*Hub().Find<T>()); }

  // For storing in a field: the instance stays valid after RemoveAllSignals.
  template <class T>
  static std::shared_ptr<T> Keep() {
    return std::static_pointer_cast<T>(Hub().Find<T>());
  }

  static void AddListenerToHash(std::string_view hash, const Action<>& handler) {
    Hub().AddListenerToHash(hash, handler);
  }
  static void RemoveListenerFromHash(std::string_view hash, const Action<>& handler) {
    Hub().RemoveListenerFromHash(hash, handler);
  }
  static void RemoveAllSignals() { Hub().ClearSignals(); }

 private:
  static SignalHub& Hub();
};
