#pragma once
#include "engine/canvas/Image.h"
#include "engine/tween/Tween.h"

// The image that darkens the screen behind a tutorial. It fades in to the alpha of its template whenever it is shown.
class TutorialShade : public Engine::Image {
 public:
  float fadeDuration = 0.3f;

  void FadeIn();  // a running fade goes on from where it is

  void OnCreated() override { _targetAlpha = Alpha(); }
  void OnEnabled() override { FadeIn(); }
  void OnDisabled() override { _fade.Kill(); }

 private:
  float _targetAlpha = 1;
  Engine::Tween _fade;

  BOOST_DESCRIBE_CLASS(TutorialShade, (Engine::Image), (fadeDuration), (), ())
};
