/*
 * Plays the reward part of a completed step in two halves. AnimateFromTarget brings the bar's
 * reward to the middle and opens the popup, where it stays until Collect. PlayNextReward pops up
 * the following reward and flies it into the bar, started either by Collect or by
 * AnimateFromCenter. Both halves share one container, one sequence and one callback, so each
 * public start begins with Hide. Initialize must have supplied the bar before either is called.
 */
#include "events/progressive/level_end/ProgressiveEventRewardAnimator.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(ProgressiveEventRewardAnimator);

void ProgressiveEventRewardAnimator::OnCreated() {
  popupPanel->OnCollect.Add(this, &ProgressiveEventRewardAnimator::Collect);
}

void ProgressiveEventRewardAnimator::AnimateFromTarget(const EventTypeAmount& nextRewardData, bool continueWithCenter,
                                                       const Action<>& onComplete) {
  // Comes before the assignments, because Hide empties _onComplete.
  Hide();
  _onComplete = onComplete;
  _nextRewardData = nextRewardData;
  _continueWithCenter = continueWithCenter;

  Object& widget = itemWidget->GetObject();
  const Object& source = _fillBar->RewardWidget().GetObject();
  itemContainer->SetActive(true);
  itemContainer->GetTransform().SetLocalPosition(PlaceOf(source));
  itemContainer->GetTransform().SetLocalScale(1);
  widget.GetTransform().SetLocalScale(ScaleToMatch(widget, source));
  // The widget shows what the bar holds now; the next reward is only stored until PlayNextReward
  // needs it.
  itemWidget->SetData(_fillBar->RewardWidget());
  popupPanel->Show();

  const auto shine = [this] {
    PlayParticle(MenuParticleType::Star_Burst_Large, *centerTransform);
    itemWidget->CurrentItem->ToggleRays(true);
  };
  // The widget grows past its final size, to 1.15 times by default, and then settles to the size
  // of the middle. No completion is set here, since the player's tap ends this half.
  _sequence =
      Engine::Tweens::NewSequence()
          .Append(Fly(inSplineContainer, source, *centerTransform, inMoveEaseCurve))
          .Join(Resize(widget, *centerTransform, inScaleCurve, inScaleEndMultiplier))
          .AppendCall(this, shine)
          .Append(Engine::Tweens::Scale(widget, ScaleToMatch(widget, *centerTransform), placingCenterScaleDuration)
                      .SetEase(placingCenterScaleCurve));
}

void ProgressiveEventRewardAnimator::Collect() {
  // The sequence may still be running, and its remaining steps would work against the next reward
  // on the same widget.
  _sequence.Kill();
  FinishParticles();
  if (_continueWithCenter)
    PlayNextReward();
  else
    Complete();
  popupPanel->Hide();
  // Raised after the popup is hidden, so a listener that starts another animation does not have
  // its popup closed again.
  OnCollect.Raise();
}

void ProgressiveEventRewardAnimator::AnimateFromCenter(const EventTypeAmount& nextRewardData,
                                                       const Action<>& onComplete) {
  Hide();
  _onComplete = onComplete;
  _nextRewardData = nextRewardData;
  _continueWithCenter = false;
  PlayNextReward();
}

void ProgressiveEventRewardAnimator::PlayNextReward() {
  Object& widget = itemWidget->GetObject();
  const Object& target = _fillBar->RewardWidget().GetObject();
  itemContainer->SetActive(true);
  itemContainer->GetTransform().SetLocalPosition(PlaceOf(*centerTransform));
  // The container pops from 0 to 1 while the widget inside already has its final scale, so the two
  // scales do not disturb each other.
  itemContainer->GetTransform().SetLocalScale(0);
  widget.GetTransform().SetLocalScale(ScaleToMatch(widget, *centerTransform));
  itemWidget->SetData(_nextRewardData);

  _sequence = Engine::Tweens::NewSequence()
                  .Append(Engine::Tweens::Scale(itemContainer, 1, newItemShowUpDuration).SetEase(Engine::Ease::OutBack))
                  .AppendCall(this, [this] { PlayParticle(MenuParticleType::Star_Burst_Large, *centerTransform); })
                  .AppendInterval(waitAfterShowUpDuration);
  // The incoming curve runs from the bar to the middle. To use it for the way out, the bar stays
  // its first end and the curve is played backwards.
  if (useReversedInAnimationForOut)
    _sequence.Append(Fly(inSplineContainer, target, *centerTransform, inMoveEaseCurve, true))
        .Join(Resize(widget, target, inScaleCurve));
  else
    _sequence.Append(Fly(outSplineContainer, *centerTransform, target, outMoveEaseCurve))
        .Join(Resize(widget, target, outScaleCurve));
  _sequence.OnComplete(this, [this] {
    PlayArrivalHaptic();
    Complete();
  });
}

void ProgressiveEventRewardAnimator::Complete() {
  itemContainer->SetActive(false);
  // The member is emptied and the item hidden before the call, so a callback that starts a new
  // flight keeps its own callback and its visible item.
  std::exchange(_onComplete, {})();
}

void ProgressiveEventRewardAnimator::Hide() {
  _sequence.Kill();
  // Dropped without being called, so whoever interrupts a flight must not wait for its completion.
  _onComplete = {};
  FinishParticles();
  itemContainer->SetActive(false);
  popupPanel->Hide();
}
