#pragma once
#include "foundation/enums/AudioEnum.h"
#include "foundation/managers/Singleton.h"
#include "guidance/audio/AudioData.h"

// The sounds of one kind, which the player can switch off together.
class BaseSoundController : public Component {
 public:
  bool IsMuted() const { return _isMuted; }
  void ToggleMute(bool muted) {
    _isMuted = muted;
    SettingChanged.Raise(muted);
  }
  Event<bool> SettingChanged;

  // Gives the key of what plays, -1 for nothing.
  int PlaySound(const AudioData& /*audioData*/, bool /*hasReturnId*/ = false) { return -1; }
  int PlaySound(Game::Audio::AudioEnum /*audio*/, bool /*hasReturnId*/ = false) { return -1; }

 private:
  bool _isMuted = false;
};

class AudioManager : public Singleton<AudioManager> {
 public:
  Ref<BaseSoundController> SoundController, MusicController, LinkSoundController;

  void CheckForTotalMute() {}

  // For whoever makes a sound in passing, also where nothing can be heard.
  template <class Sound>
  static void Play(const Sound& sound) {
    if (Instance() && Instance()->SoundController) Instance()->SoundController->PlaySound(sound);
  }
};
