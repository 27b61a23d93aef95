#include "guidance/audio/AudioManager.h"
#include "guidance/audio/AudioOptions.h"
#include "player/PlayerObserver.h"

namespace {

// Applies the sound options of restored save data.
const class AudioPlayerObserver : PlayerObserver {
  void OnRestored() const override {
    ApplySoundOption();
    ApplyMusicOption();
    if (AudioManager::Instance()) AudioManager::Instance()->CheckForTotalMute();
  }
} audioPlayerObserver;

}  // namespace
