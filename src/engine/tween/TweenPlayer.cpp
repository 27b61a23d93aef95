/*
 * Builds a kept tween from the component's fields at each enabling, and rewinds and kills it at
 * disabling.
 */
#include "engine/tween/TweenPlayer.h"

#include "engine/assets/RegisterComponent.h"

namespace Engine {

ENGINE_COMPONENT(TweenPlayer);

void TweenPlayer::OnEnabled() {
  if (!kind) return;
  _tween = kind.Make(target ? *target : GetObject(), to, seconds)
               .SetDelay(delay)
               .SetEase(ease)
               .SetLoops(loops, loopType)
               .SetUnscaled(isUnscaled)
               .BindTo(*this)
               .Keep();
  if (isRelative) _tween.SetRelative();
  if (from) _tween.From(*from);
}

void TweenPlayer::OnDisabled() {
  // Must come before the kill, since a killed tween's handle does nothing.
  _tween.Rewind();
  _tween.Kill();
}

}  // namespace Engine
