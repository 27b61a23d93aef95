#pragma once
#include "ui/framework/ATransitionComponent.h"

namespace Engine {
class CanvasGroup;
}

// The whole screen fades in or out, and may grow or shrink with it.
class FadeTransition : public ATransitionComponent {
 public:
  float duration = 0.15f;
  float scale = 1;        // the scale at full transparency
  Ref<Object> container;  // the object that is scaled; the whole screen when empty

  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  BOOST_DESCRIBE_CLASS(FadeTransition, (ATransitionComponent), (duration, scale, container), (), ())
};
