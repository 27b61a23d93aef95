/*
 * Makes the scroll bar visible on movement or touch and fades it out afterwards. OnLate compares
 * the position with that of the last frame and calls ShowScrollBar or FadeOutScrollBar, while
 * OnHeld keeps the bar visible for a resting finger.
 */
#include "social/leaderboards/widgets/CustomScrollBar.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(CustomScrollBar);

namespace {
constexpr float LeastBarMovement = 0.00002f;  // of the normalized position, in one frame
constexpr float FadeSeconds = 2;
}  // namespace

void CustomScrollBar::OnCreated() {
  IndependentScrollBar::OnCreated();
  canvasGroup->alpha = 0;
  handle->OnPointerDownAction.Add(this, [this] { OnHeld(true); });
  handle->OnPointerUpAction.Add(this, [this] { OnHeld(false); });
}

void CustomScrollBar::OnLate() {
  IndependentScrollBar::OnLate();
  const float value = scrollRect->VerticalPosition();
  // The exchange stores the new position and returns the old one. A step from 0.5 to 0.4999 counts
  // as movement.
  const bool isMoving = std::abs(std::exchange(_lastVal, value) - value) >= LeastBarMovement;
  if (isMoving || _isHeld)
    ShowScrollBar();
  else
    FadeOutScrollBar();
  canvasGroup->takesTouches = canvasGroup->alpha > 0;
}

void CustomScrollBar::ShowScrollBar() {
  // A fade still running would go on lowering the alpha set below.
  _fadeTween.Kill();
  canvasGroup->alpha = 1;
}

void CustomScrollBar::FadeOutScrollBar() {
  // OnLate calls this in each idle frame, so an active fade must be left alone or it would keep
  // starting over.
  if (canvasGroup->alpha <= 0 || _fadeTween.IsActive()) return;
  _fadeTween = Engine::Tweens::Fade(*canvasGroup, 0, FadeSeconds).SetEase(Engine::Ease::InExpo);
}

void CustomScrollBar::OnHeld(bool isHeld) {
  _isHeld = isHeld;
  image->sprite = isHeld ? holdSprite : defaultSprite;
  image->GetRect().SetWidth(2 * image->sprite.Size().x);  // it is one half of the handle
  HapticManager::FakeButtonClickRequested(isHeld ? ButtonClickType::ButtonClick : ButtonClickType::ButtonUnClick);
}
