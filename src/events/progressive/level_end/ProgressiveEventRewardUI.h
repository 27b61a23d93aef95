/*
 * Declares the panel that frames a collected reward. Its owner calls Show and Hide and listens to
 * OnCollect; the reward item itself is not part of the panel.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/controls/GenericButton.h"

// The shade, title and collect button around the reward of a completed step.
class ProgressiveEventRewardUI : public Component {
 public:
  Ref<Engine::Image> background;
  Engine::LocalisedText titleTextTerm;
  Ref<Engine::Label> titleText, titleTextInner, collectButtonText;
  Ref<GenericButton> collectButton;
  Engine::Curve titleSkewCurve, titleRotationCurve;
  // Delay and durations are in seconds and count from Show. The shade and the button text share
  // the delay, so changing it moves both.
  float backgroundFadeDelay = 0.5f, backgroundFadeDuration = 0.1f, bgTargetAlphaValue = 0.83f;
  float collectButtonAnimDuration = 0.4f;

  Event<> OnCollect;  // once for each Show

  void Show();
  void Hide();

  void OnCreated() override;

 private:
  // Kept so that Hide or another Show can stop a running fade before it unlocks the button.
  Engine::Sequence _sequence;

  BOOST_DESCRIBE_CLASS(ProgressiveEventRewardUI, (Component),
                       (background, titleTextTerm, titleText, titleTextInner, collectButtonText, collectButton,
                        titleSkewCurve, titleRotationCurve, backgroundFadeDelay, backgroundFadeDuration,
                        bgTargetAlphaValue, collectButtonAnimDuration),
                       (), ())
};
