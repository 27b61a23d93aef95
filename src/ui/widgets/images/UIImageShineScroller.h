#pragma once
#include "engine/canvas/Graphic.h"
#include "foundation/Names.h"

// Lets a light run over the image or text that it stands on or below.
class UIImageShineScroller : public Component {
 public:
  float duration = 1, interval = 3;  // from the beginning of one run to that of the next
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
