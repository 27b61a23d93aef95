#pragma once
#include "engine/canvas/Graphic.h"
#include "foundation/Names.h"

// Moves a shine across the image or text on its object or on a parent.
class UIImageShineScroller : public Component {
 public:
  float duration = 1, interval = 3;  // the interval is measured from start to start
  float width = 60, strength = 0.8f;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnLate() override;

 private:
  void Shine(float center, float amount);

  Ref<Engine::Graphic> _target;
  float _time = 0;
  BOOST_DESCRIBE_CLASS(UIImageShineScroller, (Component), (duration, interval, width, strength), (), ())
};
