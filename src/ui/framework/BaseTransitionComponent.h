#pragma once
#include "engine/base/Curve.h"
#include "ui/framework/ATransitionComponent.h"

// Scales the body of a popup in with a small elastic overshoot.
class BaseTransitionComponent : public ATransitionComponent {
 public:
  bool useCustomAnimationCurve = false;
  Engine::Curve animationCurve;
  Ref<Object> containerTransform;  // the whole screen when empty

  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  BOOST_DESCRIBE_CLASS(BaseTransitionComponent, (ATransitionComponent),
                       (useCustomAnimationCurve, animationCurve, containerTransform), (), ())
};
