#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Object.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Base of the animations with which a screen opens or closes. A screen may have one for each direction.
class ATransitionComponent : public Component {
 public:
  bool isOut = false;  // plays when the screen closes

  virtual void Animate(Transform& target, const Action<>& callWhenFinished) = 0;

 protected:
  // Calls back when the tween completes or is killed, so that no screen stays half open.
  static void EndWith(Engine::Tween tween, const Action<>& callWhenFinished) { tween.OnKill(callWhenFinished); }

 private:
  BOOST_DESCRIBE_CLASS(ATransitionComponent, (Component), (isOut), (), ())
};
