/*
 * Plays an endless tap: the hand shrinks, then a ring spreads and fades while the hand grows back,
 * and the ring is put at the hand's position late in the frame.
 */
#include "guidance/tutorials/screens/TutorialTapWidget.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"

ENGINE_COMPONENT(TutorialTapWidget);

void TutorialTapWidget::ShowAt(Vec3 uiPosition) {
  GetTransform().SetPosition(uiPosition);
  GetObject().SetActive(true);
}

void TutorialTapWidget::OnEnabled() {
  namespace Tweens = Engine::Tweens;
  Object &hand = handImage->GetObject(), &ring = tapImage->GetObject();
  // A sequence killed halfway leaves its scales behind, so both start again from 1.
  hand.GetTransform().SetLocalScale(1);
  ring.GetTransform().SetLocalScale(1);
  const float half = animationTime / 2;
  // With the defaults a round takes 2 seconds: 1.5 of pause, 0.25 of shrinking, and 0.25 in which
  // the fade and both scalings run together.
  _tutorialSequence = Tweens::NewSequence()
                          .AppendInterval(pauseTime)
                          .Append(Tweens::Scale(hand, 0.8f, half))
                          .AppendCall(this, [this] { tapImage->SetOn(true); })
                          .Append(Tweens::Fade(*tapImage, 0, half).From(1.0f).SetEase(Engine::Ease::InCubic))
                          .Join(Tweens::Scale(ring, 2, half))
                          .Join(Tweens::Scale(hand, 1, half))
                          .AppendCall(this, [this] { tapImage->SetOn(false); })
                          .SetLoops(-1);
  tapImage->SetOn(false);
}

void TutorialTapWidget::OnLate() {
  tapImage->GetTransform().SetLocalPosition(handImage->GetTransform().LocalPosition());
}
