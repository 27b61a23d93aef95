/*
 * Switches between the menu loop and the level loop as the game state changes. Signals lead either
 * straight to Start, or to a fade-out whose callback calls Start with the next loop. One tween
 * member holds the running fade, and a new fade first completes the old one, so that two never
 * drive the volume together. The volume found at initialization is the full level to which fades
 * return.
 */
#include "guidance/audio/MusicController.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/sound/SoundTweens.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"

ENGINE_COMPONENT(MusicController);

void MusicController::Initialize(const AudioSettings& settings) {
  BaseSoundController::Initialize(settings);
  _menuMusic = settings.menuMusic.clip;
  _inGameMusic = settings.inGameMusic.clip;
  _initialVolume = Source->volume;
}

void MusicController::OnCreated() {
  // An earlier listener of this signal has already started the first level of a new player.
  Signals::Get<LoadingFinished>().AddListener(
      this, [this] { Start(GameStatus::CurrentGameState == GameState::Gameplay ? _inGameMusic : _menuMusic, 1.25f); });
  Signals::Get<GameStateChanged>().AddListener(this, &MusicController::OnGameStateChanged);
  Signals::Get<BoardStateChanged>().AddListener(this, &MusicController::OnBoardStateChanged);
  // Start does nothing while muted, so the clip may belong to an earlier state. Stopping first
  // makes the handler start the loop of the current state directly instead of fading out the old
  // one.
  SettingChanged.Add(this, [this](bool muted) {
    if (muted) return;
    Source->Stop();
    OnGameStateChanged(GameState::None, GameStatus::CurrentGameState);
  });
}

void MusicController::OnGameStateChanged(GameState, GameState newState) {
  // Other states leave the music as it is.
  if (newState != GameState::Menu && newState != GameState::Gameplay) return;
  const Engine::SoundClip next = newState == GameState::Menu ? _menuMusic : _inGameMusic;
  if (Source->IsPlaying())
    FadeOut(0.5f, Action<>(this, [this, next] { Start(next, 0.5f); }));
  else
    Start(next, 1);
}

// The music resumes when the player continues with extra moves.
void MusicController::OnBoardStateChanged(BoardState oldState, BoardState newState) {
  if (oldState == BoardState::OutOfMove && newState == BoardState::UserControl) Start(_inGameMusic, 1);
}

void MusicController::Start(const Engine::SoundClip& music, float fadeDuration) {
  if (IsMuted()) return;
  EndFade();  // A running fade-out would stop the new loop when it ends.
  Source->Stop();
  Source->clip = music;
  Source->loop = true;
  Source->Play();
  FadeIn(fadeDuration);
}

// The completion callback of a fade-out may start another fade.
void MusicController::EndFade() {
  while (_fadeTween.IsActive()) std::exchange(_fadeTween, {}).Complete();
}

void MusicController::FadeIn(float duration) {
  EndFade();
  Source->volume = 0;
  // The volume rises with the fifth power of time: halfway through it is only 1/32 of the full
  // level.
  _fadeTween = Engine::Tweens::Fade(*Source, _initialVolume, duration).SetEase(Engine::Ease::InQuint);
}

void MusicController::FadeOut(float duration, const Action<>& onComplete) {
  EndFade();
  Source->volume = _initialVolume;
  _fadeTween = Engine::Tweens::Fade(*Source, 0, duration).OnComplete(this, [this, onComplete] {
    // The handle is cleared before the callback runs. The callback may call Start, whose EndFade
    // must not find this tween, and the new fade it stores must not be erased afterwards.
    _fadeTween = {};
    Source->Stop();
    // Restored only after the stop, so the jump back to full volume is not heard.
    Source->volume = _initialVolume;
    onComplete();
  });
}
