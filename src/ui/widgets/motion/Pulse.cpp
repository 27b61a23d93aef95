/*
 * Runs an endless back-and-forth scale tween while its object is enabled.
 */
#include "ui/widgets/motion/Pulse.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(Pulse);

void Pulse::OnEnabled() {
  _tween = Engine::Tweens::Scale(GetObject(), scale, seconds)
               .SetEase(Engine::Ease::InOutSine)
               .SetLoops(-1, Engine::LoopType::Yoyo);
}

void Pulse::OnDisabled() {
  // The tween has no end of its own, and a kill can leave the scale midway, so it is put back to
  // 1.
  _tween.Kill();
  GetTransform().SetLocalScale(1);
}
