/*
 * Grows a mask's width from 0 to its full size when the trigger's animation sends the expected
 * event. The full size is the one that this object had on creation, and a new reveal first ends
 * the one before.
 */
#include "ui/widgets/motion/FireController.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"

ENGINE_COMPONENT(FireController);

void FireController::OnCreated() {
  _fireMaskInitialSize = GetObject().GetRect().Size();
  if (!triggerSource) return;
  triggerSource->Happened.Add(this, [this](const Engine::SkeletonEntry&, const Engine::AnimationEvent& event) {
    if (event.Name == RevealEvent) RevealAnimation(GetObject().GetRect(), fireRevealTime);
  });
}

void FireController::RevealAnimation(Engine::RectTransform& fireMask, float revealTime) {
  // The old tween has to go first, or both would write the size. This also restores the height
  // before the width is set to 0.
  ResetAnimation(fireMask, _revealTween);
  fireMask.SetWidth(0);
  _revealTween = Engine::Tweens::Size(fireMask, _fireMaskInitialSize, revealTime).SetEase(Engine::Ease::Linear);
}

void FireController::ResetAnimation(Engine::RectTransform& fireMask, const Engine::Tween& revealTween) const {
  revealTween.Kill();
  fireMask.SetSize(_fireMaskInitialSize);
}
