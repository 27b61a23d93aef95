/*
 * Fades the shade between transparent and the alpha its color had at creation, and switches the
 * object off after fading out.
 */
#include "ui/framework/ScreenShade.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"

ENGINE_COMPONENT(ScreenShade);

void ScreenShade::OnEnabled() {
  SetAlpha(0);
  Fade(true);
}

void ScreenShade::Show(bool shown) {
  // Switching it on leads to OnEnabled, which starts the fade.
  if (!GetObject().IsSetActive()) return GetObject().SetActive(shown);
  // True only when the direction turns around, so a repeated call doesn't restart the fade.
  if (shown == _isLeaving) Fade(shown);
}

void ScreenShade::Fade(bool shown) {
  _isLeaving = !shown;
  Engine::Tweens::Kill(this);
  Engine::Tweens::Fade(*this, shown ? _alpha : 0, seconds).OnComplete(this, [this] {
    if (_isLeaving) GetObject().SetActive(false);
  });
}
