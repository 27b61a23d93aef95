/*
 * Declares a tapping hand whose animation is tied to the enabled state: enabling builds the
 * sequence and disabling kills it.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

namespace Brivanta::UI::Widgets {

// A hand that keeps tapping its own position.
class TutorialTapWidget : public Component {
 public:
  Ref<Engine::Image> handImage, tapImage;
  // A round lasts pauseTime plus animationTime, which is split evenly between press and release.
  float pauseTime = 1.5f, animationTime = 0.5f;

  void ShowAt(Vec3 uiPosition);

  void OnEnabled() override;
  void OnDisabled() override { _tutorialSequence.Kill(); }
  void OnLate() override;

 private:
  Engine::Sequence _tutorialSequence;

  BOOST_DESCRIBE_CLASS(TutorialTapWidget, (Component), (handImage, tapImage, pauseTime, animationTime), (), ())
};

}  // namespace Brivanta::UI::Widgets

using Brivanta::UI::Widgets::TutorialTapWidget;
