#pragma once
#include <optional>

#include "engine/canvas/Canvas.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "events/framework/ClockIconAnimator.h"
#include "events/progressive/EventItem.h"
#include "events/widgets/EventRewardWidget.h"
#include "ui/widgets/images/SlicedFilledImage.h"

// The bar of the progressive event on the home page. After a level it keeps the old progress until the reward flow
// tells it to fill.
class ProgressiveEventBar : public Component {
 public:
  Ref<SlicedFilledImage> fillBar;
  Ref<Engine::Label> nameText, progressText, timeText, foreshadowText;
  Ref<Engine::Image> targetImage, rewardCheckmark;
  Ref<EventRewardWidget> rewardWidget;
  Engine::LocalisedText finishedString, foreshadowString;
  Ref<ClockIconAnimator> clockIconAnimator;
  int fillSpeed = 100;  // percent of the bar per second
  Ref<Object> leftParticleParent, rightParticleParent;
  Ref<Engine::Canvas> canvas;  // is raised above the shade of the tutorial

  Event<> OnFinishedFillAnim;

  Engine::Image& TargetImage() const { return *targetImage; }
  EventRewardWidget& RewardWidget() const { return *rewardWidget; }

  void OnMenuShown();
  void OnLocalized();

  void OnCreated() override;
  void OnEnabled() override;

 private:
  // What the last won level changed.
  struct ProgressData {
    int newProgress = 0, newStep = 0, deltaProgress = 0;
  };

  void Configure();
  void ShowSavedProgress();
  void OnMenuHidden();
  void StopAnimations();
  void ShowRemainingTime();

  void SetVisuals(int step, bool playAnimation);
  void ShowFill(float amount, int count);
  void HandleMissionComplete(int nextStep);
  void ShowFinished();

  void OnPlayerProgressed(int newProgress, int newStep, int deltaProgress, int deltaStep);
  void DoFillAnimation();
  void AppendSingleRewardPunch();
  void AppendMultiRewardPunch();
  Engine::Tween FillBarWithText(float target, const EventMission& mission);
  void OnTargetReached();

  std::optional<EventItem> _currentEvent;  // none before the player first takes part
  int _currentStep = 0;
  bool _showsFinished = false;
  ProgressData _data;
  int _deltaStep = 0;         // the steps that the last level completed
  int _virtualDeltaStep = 0;  // those of them that the bar has not filled yet
  Engine::Routine _timer;
  Engine::Sequence _progressSequence;
  Engine::Tween _targetPunchTween, _rewardPunchTween, _finishedTextTween;
  float _typedPart = 0;

  BOOST_DESCRIBE_CLASS(ProgressiveEventBar, (Component),
                       (fillBar, nameText, progressText, timeText, foreshadowText, targetImage, rewardCheckmark,
                        rewardWidget, finishedString, foreshadowString, clockIconAnimator, fillSpeed,
                        leftParticleParent, rightParticleParent, canvas),
                       (), ())
};
