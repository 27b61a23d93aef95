/*
 * Scales the tooltip up from nothing when it is shown and down to zero on a click, deactivating
 * the object once it has shrunk.
 */
#include "events/progressive/DoubleRewardToolTip.h"

#include "engine/data/RegisterComponent.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tweens.h"
#include "guidance/audio/TuneManager.h"

ENGINE_COMPONENT(DoubleRewardToolTip);

void DoubleRewardToolTip::OnCreated() {
  button->Clicked.Add(this, [this] {
    _tween.Kill();
    _tween = Engine::Tweens::Scale(GetObject(), 0, 0.15f).SetEase(Engine::Ease::InQuad).OnComplete(this, [this] {
      GetObject().SetActive(false);
    });
  });
}

void DoubleRewardToolTip::ShowWithScaleAnimation() {
  // A hide still running would otherwise deactivate the tooltip just shown.
  _tween.Kill();
  GetObject().SetActive(true);
  _tween = Engine::Tweens::Scale(GetObject(), 1, 0.15f).From(Vec3());
}
