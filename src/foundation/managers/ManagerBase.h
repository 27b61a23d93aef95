#pragma once
#include "foundation/managers/Singleton.h"

// A manager whose start may take a while; the loading screen waits for IsInitialized.
template <class T>
class ManagerBase : public Singleton<T> {
 public:
  bool IsInitialized() const { return _isInitialized; }

  void OnCreated() override {
    Singleton<T>::OnCreated();
    if (this->IsInstance()) Initialize();
  }

  void OnDestroyed() override {
    const bool wasInstance = this->IsInstance();
    Singleton<T>::OnDestroyed();
    if (wasInstance) ResetStaticVariables();
  }

 protected:
  // Whoever takes longer overrides this and calls SetInitializationCompleted when done.
  virtual void Initialize() { SetInitializationCompleted(); }
  virtual void ResetStaticVariables() = 0;
  void SetInitializationCompleted() { _isInitialized = true; }

 private:
  bool _isInitialized = false;
};
