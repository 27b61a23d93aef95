#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Object.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// How a screen comes in or leaves. One of each may stand on its object.
class ATransitionComponent : public Component {
 public:
  bool isOut = false;  // plays when the screen closes

  virtual void Animate(Transform& target, const Action<>& callWhenFinished) = 0;

 protected:
  // However the tween ends: a killed one must not leave the screen half open.
  static void EndWith(Engine::Tween tween, const Action<>& callWhenFinished) { tween.OnKill(callWhenFinished); }

 private:
  BOOST_DESCRIBE_CLASS(ATransitionComponent, (Component), (isOut), (), ())
};
