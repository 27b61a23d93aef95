#pragma once
#include "engine/base/Curve.h"
#include "ui/framework/ATransitionComponent.h"

// The body of a popup pops in with a little swing.
class BaseTransitionComponent : public ATransitionComponent {
 public:
  bool useCustomAnimationCurve = false;
  Engine::Curve animationCurve;
  Ref<Object> containerTransform;  // none: the whole screen

  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  BOOST_DESCRIBE_CLASS(BaseTransitionComponent, (ATransitionComponent),
                       (useCustomAnimationCurve, animationCurve, containerTransform), (), ())
};
