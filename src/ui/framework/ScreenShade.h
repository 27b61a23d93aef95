#pragma once
#include "engine/canvas/Image.h"
#include "foundation/Names.h"

// Darkens everything behind it. It fades in whenever it is enabled.
class ScreenShade : public Engine::Image {
 public:
  float seconds = 0.2f;

  void Show(bool shown);

  void OnCreated() override { _alpha = color.a; }
  void OnEnabled() override;

 private:
  void Fade(bool shown);

  float _alpha = 0;
  bool _isLeaving = false;
  BOOST_DESCRIBE_CLASS(ScreenShade, (Engine::Image), (seconds), (), ())
};
