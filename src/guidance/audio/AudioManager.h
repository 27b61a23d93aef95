#pragma once
#include "foundation/managers/Singleton.h"
#include "guidance/audio/LinkSoundController.h"
#include "guidance/audio/MusicController.h"
#include "guidance/audio/SoundController.h"

// Audio values that can be tuned at run time.
struct AudioConstants {
  static inline float SoundMixerValue = 0;  // decibels
};

// Owns the controllers for sound effects, music and link tones.
class AudioManager : public Singleton<AudioManager> {
 public:
  Ref<::SoundController> SoundController;
  Ref<::MusicController> MusicController;
  Ref<::LinkSoundController> LinkSoundController;

  void RefreshSoundAudioMixerValue();
  void CheckForTotalMute() {}  // Each controller keeps its own mute state.

  // Plays a sound effect; does nothing without an audio manager.
  template <class Sound>
  static void Play(const Sound& sound) {
    if (Instance() && Instance()->SoundController) Instance()->SoundController->PlaySound(sound);
  }
  // Plays a sound unless its shared source is still blocked by an earlier one.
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
