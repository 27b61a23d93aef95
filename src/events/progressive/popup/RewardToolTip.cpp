/*
 * Shows and hides the bubble: Fade(true) brings it in over a quarter of a second, and a tap or
 * Fade(false) removes it.
 */
#include "events/progressive/popup/RewardToolTip.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"

ENGINE_COMPONENT(RewardToolTip);

void RewardToolTip::OnCreated() { button->Clicked.Add(this, &RewardToolTip::OnButtonClicked); }

void RewardToolTip::Fade(bool fadeIn) {
  _fadeSequence.Kill();
  _isShowing = image->isTouchTarget = fadeIn;
  // Cleared in both directions, so a fade-in starts from nothing even if the killed one was
  // halfway.
  image->SetAlpha(0);
  tooltipText->SetAlpha(0);
  GetObject().SetActive(fadeIn);
  if (!fadeIn) return;
  _fadeSequence = Engine::Tweens::NewSequence()
                      .Append(Engine::Tweens::Fade(*image, 1, 0.25f))
                      .Join(Engine::Tweens::Fade(*tooltipText, 1, 0.25f));
}
