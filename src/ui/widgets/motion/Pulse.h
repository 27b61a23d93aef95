#pragma once
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Scales its object up and down while it is enabled.
class Pulse : public Component {
 public:
  float scale = 1.15f;
  float seconds = 0.4f;  // one way

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Engine::Tween _tween;
  BOOST_DESCRIBE_CLASS(Pulse, (Component), (scale, seconds), (), ())
};
