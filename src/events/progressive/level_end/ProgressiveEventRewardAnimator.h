#pragma once
#include "events/progressive/level_end/AProgressiveEventAnimator.h"
#include "events/progressive/level_end/ProgressiveEventRewardUI.h"

// Flies the reward of a completed step from the bar to the middle of the screen, and the next step's reward back.
class ProgressiveEventRewardAnimator : public AProgressiveEventAnimator {
 public:
  Ref<ProgressiveEventRewardUI> popupPanel;
  Ref<EventRewardWidget> itemWidget;
  Engine::Spline inSplineContainer, outSplineContainer;  // from the bar to the middle, and back
  Engine::Ease inMoveEaseCurve = Engine::Ease::InOutSine, inScaleCurve = Engine::Ease::InOutSine;
  Engine::Ease outMoveEaseCurve = Engine::Ease::InOutSine, outScaleCurve = Engine::Ease::InOutSine;
  Engine::Ease placingCenterScaleCurve = Engine::Ease::InOutSine;
  float inScaleEndMultiplier = 1.15f, placingCenterScaleDuration = 0.5f, newItemShowUpDuration = 0.5f;
  bool useReversedInAnimationForOut = false;

  Event<> OnCollect;

  // Shows the reward that the bar has. With `continueWithCenter` the next one follows as soon as it is collected.
  void AnimateFromTarget(const EventTypeAmount& nextRewardData, bool continueWithCenter, const Action<>& onComplete);
  void AnimateFromCenter(const EventTypeAmount& nextRewardData, const Action<>& onComplete);
  void Hide();  // drops the callback of a running flight

  void OnCreated() override;

 private:
  void Collect();
  void PlayNextReward();
  void Complete();

  Action<> _onComplete;
  EventTypeAmount _nextRewardData;
  bool _continueWithCenter = false;

  BOOST_DESCRIBE_CLASS(ProgressiveEventRewardAnimator, (AProgressiveEventAnimator),
                       (popupPanel, itemWidget, inSplineContainer, outSplineContainer, inMoveEaseCurve, inScaleCurve,
                        outMoveEaseCurve, outScaleCurve, placingCenterScaleCurve, inScaleEndMultiplier,
                        placingCenterScaleDuration, newItemShowUpDuration, useReversedInAnimationForOut),
                       (), ())
};
