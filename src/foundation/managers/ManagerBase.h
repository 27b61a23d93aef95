#pragma once
#include "foundation/managers/Singleton.h"

// How many managers are not done with their start; the loading screen waits for them.
struct StartingManagers {
  static inline int Count = 0;
};

// A manager whose start may take a while.
template <class T>
class ManagerBase : public Singleton<T> {
 public:
  bool IsInitialized() const { return _state == State::Initialized; }

  void OnCreated() override {
    Singleton<T>::OnCreated();
    if (!this->IsInstance()) return;
    _state = State::Starting;
    ++StartingManagers::Count;
    Initialize();
  }

  void OnDestroyed() override {
    const bool wasInstance = this->IsInstance();
    Singleton<T>::OnDestroyed();
    if (_state == State::Starting) --StartingManagers::Count;
    if (wasInstance) ResetStaticVariables();
  }

 protected:
  // Whoever takes longer overrides this and calls SetInitializationCompleted when done.
  virtual void Initialize() { SetInitializationCompleted(); }
  virtual void ResetStaticVariables() = 0;
  void SetInitializationCompleted() {
    if (std::exchange(_state, State::Initialized) == State::Starting) --StartingManagers::Count;
  }

 private:
  enum class State { None, Starting, Initialized } _state = State::None;
};
