#pragma once
#include "foundation/managers/Singleton.h"
#include "guidance/audio/LinkSoundController.h"
#include "guidance/audio/MusicController.h"
#include "guidance/audio/SoundController.h"

struct AudioConstants {
  static inline float SoundMixerValue = 0;  // decibels
};

// All that the game lets the player hear.
class AudioManager : public Singleton<AudioManager> {
 public:
  Ref<::SoundController> SoundController;
  Ref<::MusicController> MusicController;
  Ref<::LinkSoundController> LinkSoundController;

  void RefreshSoundAudioMixerValue();
  void CheckForTotalMute() {}  // each kind of sound keeps its own setting

  // For whoever makes a sound in passing, also where nothing can be heard.
  template <class Sound>
  static void Play(const Sound& sound) {
    if (Instance() && Instance()->SoundController) Instance()->SoundController->PlaySound(sound);
  }
  // Of the many that make a sound together one is heard.
  static void PlayOnUniqueSource(Game::Audio::AudioEnum sound, UniqueAudioSourceType source, float additionalBlock = 0,
                                 int additionalPlays = 0) {
    if (Instance() && Instance()->SoundController)
      Instance()->SoundController->PlaySoundOnUniqueSource(sound, source, additionalBlock, additionalPlays);
  }
  static void FadeOutMusic(float seconds) {
    if (Instance() && Instance()->MusicController) Instance()->MusicController->FadeOut(seconds);
  }

  void OnCreated() override;

 private:
  void ListenToLinks();
  BOOST_DESCRIBE_CLASS(AudioManager, (Component), (), (), ())
};
