/*
 * Fades a tutorial's shade in; whether a fade is running must be asked before Kill ends it.
 */
#include "guidance/tutorials/screens/TutorialShade.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"

ENGINE_COMPONENT(TutorialShade);

void TutorialShade::FadeIn() {
  if (!_fade.IsActive()) SetAlpha(0);
  _fade.Kill();
  _fade = Engine::Tweens::Fade(*this, _targetAlpha, fadeDuration);
}
