#include "guidance/audio/AudioManager.h"
#include "player/GlobalSaveData.h"
#include "player/PlayerObserver.h"

namespace {

// Applies the sound options of restored save data.
const class AudioPlayerObserver : PlayerObserver {
  void OnRestored() const override {
    const Ref<AudioManager>& audio = AudioManager::Instance();
    if (!audio) return;
    if (audio->SoundController) audio->SoundController->ToggleMute(!GlobalSaveData::_isSoundEnabled);
    if (audio->LinkSoundController) audio->LinkSoundController->ToggleMute(!GlobalSaveData::_isSoundEnabled);
    if (audio->MusicController) audio->MusicController->ToggleMute(!GlobalSaveData::_isMusicEnabled);
    audio->CheckForTotalMute();
  }
} audioPlayerObserver;

}  // namespace
