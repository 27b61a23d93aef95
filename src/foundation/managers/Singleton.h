#pragma once
#include "engine/objects/Object.h"
#include "foundation/Names.h"

// A component that exists once. Whoever overrides a hook calls it here too.
template <class T>
class Singleton : public Component {
 public:
  // Empty before its scene is loaded and after its end.
  static const Ref<T>& Instance() { return _instance; }

  // A second one removes its whole object again.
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
