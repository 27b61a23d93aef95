/*
 * Turns animation requests that arrive by signal into clips on the character's skeleton. A clip
 * that does not loop hands over to an idle loop when it completes, so the character keeps moving
 * between requests. A win closes the sequence: later requests are dropped until Initialize runs
 * again.
 */
#include "ui/level/hud/CharacterInGameSpineController.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/LevelScreenSignals.h"

ENGINE_COMPONENT(CharacterInGameSpineController);

using Moment = CharacterInGameSpineType;

void CharacterInGameSpineController::OnCreated() {
  Signals::Get<RequestCharacterInGameAnimation>().AddListener(
      this, &CharacterInGameSpineController::OnCharacterInGameAnimationRequested);
}

void CharacterInGameSpineController::Initialize() {
  PlayAnimation(Moment::Wave, 0);
  _isWinAnimPlayed = false;
}

bool CharacterInGameSpineController::IsSpineTypeLooping(Moment type) {
  return type == Moment::Idle || type == Moment::ScaredIdle;
}

void CharacterInGameSpineController::PlayAnimation(Moment type, float timeScale) {
  // The old entry's listener goes first, so a clip that was replaced cannot start an idle over the
  // new one.
  ClearEvents();
  const auto clip = spinePlayAnimationTypeDictionary.find(type);
  if (clip == spinePlayAnimationTypeDictionary.end()) return;
  _lastSpineType = type;
  _trackEntry = skeleton->Play(clip->second, IsSpineTypeLooping(type));
  if (!IsSpineTypeLooping(type))
    _trackEntry.OnComplete(this, [this, type](const Engine::SkeletonEntry&) { ContinueAnimationWithIdle(type); });
  skeleton->timeScale = timeScale;
  skeleton->Advance(0);
}

void CharacterInGameSpineController::OnCharacterInGameAnimationRequested(Moment type) {
  if (_isWinAnimPlayed || !spinePlayAnimationTypeDictionary.contains(type)) return;
  if (type == Moment::Win) {
    _isWinAnimPlayed = true;
    const bool isScared = _lastSpineType == Moment::Scared || _lastSpineType == Moment::ScaredIdle;
    // After Scared or ScaredIdle a win becomes WinFromScared, or stays Win if the dictionary has
    // no such clip.
    if (isScared && spinePlayAnimationTypeDictionary.contains(Moment::WinFromScared)) type = Moment::WinFromScared;
  }
  PlayAnimation(type, 1);
}

void CharacterInGameSpineController::ContinueAnimationWithIdle(Moment current) {
  // ScaredIdle keeps the scare in _lastSpineType, so a later win can still pick WinFromScared.
  PlayAnimation(current == Moment::Scared ? Moment::ScaredIdle : Moment::Idle, 1);
}

void CharacterInGameSpineController::ClearEvents() { _trackEntry.RemoveListeners(); }

void CharacterInGameSpineController::OnDisabled() {
  ClearEvents();
  skeleton->ClearTrack();
  skeleton->SetupPose();
  _lastSpineType = Moment::None;
}
