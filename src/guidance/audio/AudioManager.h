#pragma once
#include "foundation/managers/Singleton.h"

// The sounds of one kind, which the player can switch off together.
class BaseSoundController : public Component {
 public:
  bool IsMuted() const { return _isMuted; }
  void ToggleMute(bool muted) {
    _isMuted = muted;
    SettingChanged.Raise(muted);
  }
  Event<bool> SettingChanged;

 private:
  bool _isMuted = false;
};

class AudioManager : public Singleton<AudioManager> {
 public:
  Ref<BaseSoundController> SoundController, MusicController, LinkSoundController;

  void CheckForTotalMute() {}
};
