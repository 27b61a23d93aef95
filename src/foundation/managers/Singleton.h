#pragma once
#include "engine/objects/Object.h"
#include "foundation/Names.h"

// The base of components that have one instance. An override of OnCreated or OnDestroyed must call the base.
template <class T>
class Singleton : public Component {
 public:
  // Null before the instance is created and after it is destroyed.
  static const Ref<T>& Instance() { return _instance; }

  // A second instance destroys its own object.
  void OnCreated() override {
    if (_instance)
      GetObject().Destroy();
    else
      _instance = static_cast<T*>(this);
  }

  void OnDestroyed() override {
    if (IsInstance()) _instance = nullptr;
  }

 protected:
  bool IsInstance() const { return _instance == static_cast<const T*>(this); }

 private:
  static inline Ref<T> _instance;
};
