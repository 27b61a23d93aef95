#pragma once
#include "foundation/managers/Singleton.h"

// Counts the managers that are still initializing. The loading screen waits for them.
struct StartingManagers {
  static inline int Count = 0;
};

// The base of singleton managers whose initialization may take several frames.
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
  // A manager that initializes asynchronously overrides this and calls SetInitializationCompleted when it is done.
  virtual void Initialize() { SetInitializationCompleted(); }
  virtual void ResetStaticVariables() = 0;
  void SetInitializationCompleted() {
    if (std::exchange(_state, State::Initialized) == State::Starting) --StartingManagers::Count;
  }

 private:
  enum class State { None, Starting, Initialized } _state = State::None;
};
