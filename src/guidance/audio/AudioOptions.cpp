/*
 * Passes the player's saved options to the controllers as mute states, the opposite of the stored
 * "enabled" flags. The sound option covers both effects and link tones; a controller that is not
 * set is skipped.
 */
#include "guidance/audio/AudioOptions.h"

#include "guidance/audio/AudioManager.h"
#include "player/GlobalSaveData.h"

void ApplySoundOption() {
  const Ref<AudioManager>& audio = AudioManager::Instance();
  if (!audio) return;
  if (audio->SoundController) audio->SoundController->ToggleMute(!GlobalSaveData::_isSoundEnabled);
  if (audio->LinkSoundController) audio->LinkSoundController->ToggleMute(!GlobalSaveData::_isSoundEnabled);
}

void ApplyMusicOption() {
  const Ref<AudioManager>& audio = AudioManager::Instance();
  if (audio && audio->MusicController) audio->MusicController->ToggleMute(!GlobalSaveData::_isMusicEnabled);
}
