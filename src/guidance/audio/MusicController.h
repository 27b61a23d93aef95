#pragma once
#include "engine/tween/Tween.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/GameState.h"
#include "guidance/audio/BaseSoundController.h"

// Plays one music loop on the menu and another in levels.
class MusicController : public BaseSoundController {
 public:
  void Initialize(const AudioSettings& settings) override;

  void FadeIn(float duration);
  void FadeOut(float duration, const Action<>& onComplete = {});  // stops the music at the end

  void OnCreated() override;

 private:
  void OnGameStateChanged(GameState oldState, GameState newState);
  void OnBoardStateChanged(BoardState oldState, BoardState newState);
  void Start(const Engine::SoundClip& music, float fadeDuration);
  void EndFade();

  Engine::SoundClip _menuMusic, _inGameMusic;
  float _initialVolume = 1;
  Engine::Tween _fadeTween;
  BOOST_DESCRIBE_CLASS(MusicController, (BaseSoundController), (), (), ())
};
