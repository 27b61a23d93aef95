#pragma once
#include <optional>

#include "engine/base/Curve.h"
#include "ui/framework/ATransitionComponent.h"

// Slides the super-power panel in from below. In the very first level it is there from the start.
class SuperPowerInTransitionComponent : public ATransitionComponent {
 public:
  Engine::Curve animationCurve = Engine::Curve::EaseInOut();

  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  std::optional<float> _topContainerOriginalYPos;

  BOOST_DESCRIBE_CLASS(SuperPowerInTransitionComponent, (ATransitionComponent), (animationCurve), (), ())
};
