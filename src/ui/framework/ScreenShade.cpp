#include "ui/framework/ScreenShade.h"

#include "engine/canvas/CanvasTweens.h"
#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(ScreenShade);

void ScreenShade::Show(bool shown) {
  if (shown == (GetObject().IsSetActive() && !_isLeaving)) return;
  _isLeaving = !shown;
  Engine::Tweens::Kill(this);
  if (shown && !GetObject().IsSetActive()) {
    SetAlpha(0);
    GetObject().SetActive(true);
  }
  Engine::Tweens::Fade(*this, shown ? _alpha : 0, seconds).OnComplete(this, [this, shown] {
    if (!shown) GetObject().SetActive(false);
  });
}
