#include "guidance/audio/AudioSettings.h"

#include "engine/data/EnumWords.h"

using Game::Audio::AudioEnum;

void AudioSettings::AddAllAudioKeys() {
  const Engine::EnumWordList ids = Engine::EnumNames<AudioEnum>();
  for (std::size_t i = 0; i < ids.Count; ++i) sounds[static_cast<AudioEnum>(ids.First[i].Value)];
}

void AudioSettings::RemoveMissingAudioKeys() {
  for (auto entry = sounds.begin(); entry != sounds.end();)
    entry = Engine::EnumNames<AudioEnum>().Find(static_cast<std::int64_t>(entry->first)) ? std::next(entry)
                                                                                         : sounds.erase(entry);
}
