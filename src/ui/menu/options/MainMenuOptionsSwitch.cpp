/*
 * Keeps the state of a switch and draws it, at once or with tweens. A tap passes through SetState
 * before the event is raised, while a direct call of SetState raises nothing.
 */
#include "ui/menu/options/MainMenuOptionsSwitch.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"

ENGINE_COMPONENT(MainMenuOptionsSwitch);

void MainMenuOptionsSwitch::OnCreated() {
  knobButton->Clicked.Add(this, [this] {
    SetState(!_isEnabled, true);
    OnSwitchClicked.Raise();
  });
}

void MainMenuOptionsSwitch::SetState(bool isEnabled, bool withAnimation) {
  // Running tweens must end first, or they would go on moving the knob and fading the texts
  // towards the old state.
  _moveSequence.Kill();
  _textFadeSequence.Kill();
  _isEnabled = isEnabled;
  backgroundImage->sprite = isEnabled ? enabledBackgroundSprite : disabledBackgroundSprite;

  Engine::Label &newText = isEnabled ? *onText : *offText, &oldText = isEnabled ? *offText : *onText;
  newText.GetObject().SetActive(true);
  // The old text stays active only if it still has to fade out.
  oldText.GetObject().SetActive(withAnimation);
  newText.SetAlpha(withAnimation ? 0 : 1);
  // An interrupted or finished fade may have left this text partly or fully transparent.
  oldText.SetAlpha(1);

  const float x = isEnabled ? enabledPositionXPos : disabledPositionXPos;
  const auto knobParts = {knobBgLightGo, knobBgDarkGo, knobGo};
  if (!withAnimation) {
    for (const Ref<Object>& part : knobParts) part->GetRect().SetAnchoredX(x);
    return;
  }
  // The texts fade one after the other: with 0.2 seconds, the old one takes the first 0.1 and the
  // new one the second, while the knob slides all the time.
  _textFadeSequence = Engine::Tweens::NewSequence()
                          .Append(Engine::Tweens::Fade(oldText, 0, switchAnimationTweenDuration / 2))
                          .Append(Engine::Tweens::Fade(newText, 1, switchAnimationTweenDuration / 2));
  _moveSequence = Engine::Tweens::NewSequence();
  for (const Ref<Object>& part : knobParts)
    _moveSequence.Insert(0, Engine::Tweens::AnchorX(part->GetRect(), x, switchAnimationTweenDuration));
}
