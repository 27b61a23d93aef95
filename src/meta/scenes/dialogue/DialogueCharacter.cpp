/*
 * Moves, tints and scales one speaker's picture. Initialize must come first, because it stores the
 * data and works out the resting and hidden positions that ToggleVisible slides between. The focus
 * tweens and the slide are kept apart, so a turn can end while its speaker is still moving.
 */
#include "meta/scenes/dialogue/DialogueCharacter.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"

namespace Game::MetaScene::DialogueSystem {

ENGINE_COMPONENT(DialogueCharacter);

namespace {
constexpr float SpeakerFocusDuration = 0.2f, SpeakerZoom = 0.05f;
}

void DialogueCharacter::Initialize(std::shared_ptr<DialogueCharacterData> data) {
  _data = std::move(data);
  const bool isRight = Side() == SentenceSide::Right;
  Engine::RectTransform& rect = GetObject().GetRect();
  visual->sprite = _data->characterVisual;
  visual->color = unfocusedColor;
  _initialScale = rect.LocalScale().x * _data->scaleMultiplier;
  // The hidden offset points to the speaker's own side. With a width of 400 and a multiplier of 1,
  // a right speaker rests at 108 and hides at 420, a left one at -68 and -420.
  _initialX = rect.Width() * (isRight ? 0.27f : -0.17f);
  _hideX = _data->scaleMultiplier * rect.Width() * (isRight ? 1.05f : -1.05f);
  _isVisible = false;
  rect.SetLocalScale(_initialScale);
  rect.SetPivot({isRight ? 1.0f : 0.0f, 0});
  rect.SetAnchoredPosition({_hideX, 0});
  GetObject().SetActive(true);
}

void DialogueCharacter::OnTurnStarted(const DialogueSentenceData& sentenceData) {
  GetObject().SetActive(true);
  visual->sprite = sentenceData.pose ? sentenceData.pose : _data->characterVisual;
  ToggleColor(true);
  ToggleZoom(true);
}

void DialogueCharacter::OnTurnFinished() {
  ToggleColor(false);
  ToggleZoom(false);
}

void DialogueCharacter::ToggleColor(bool isFocused) {
  _deColorTween.Kill();
  _deColorTween = Engine::Tweens::Tint(*visual, isFocused ? Color::White : unfocusedColor, SpeakerFocusDuration);
}

void DialogueCharacter::ToggleZoom(bool doZoom) {
  _zoomTween.Kill();
  // The zoom is added, not multiplied: a resting scale of 1.2 becomes 1.25.
  _zoomTween = Engine::Tweens::Scale(GetObject(), _initialScale + (doZoom ? SpeakerZoom : 0), SpeakerFocusDuration);
}

Engine::Tween DialogueCharacter::ToggleVisible(bool isVisible) {
  // Asking for the current state returns an empty tween, so a speaker with several lines in a row
  // does not slide in again.
  if (std::exchange(_isVisible, isVisible) == isVisible) return {};
  Engine::RectTransform& rect = GetObject().GetRect();
  visual->color = isVisible ? Color::White : unfocusedColor;
  rect.SetAnchoredX(isVisible ? _hideX : _initialX);
  _moveTween.Kill();
  return _moveTween = Engine::Tweens::AnchorX(rect, isVisible ? _initialX : _hideX, SlideDuration);
}

void DialogueCharacter::SkipAnimation() {
  for (const Engine::Tween& tween : {_deColorTween, _moveTween, _zoomTween}) tween.Kill();
}

}  // namespace Game::MetaScene::DialogueSystem
