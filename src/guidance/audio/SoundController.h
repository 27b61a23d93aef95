#pragma once
#include <map>

#include "guidance/audio/BaseSoundController.h"

// Everything that is heard but the music and the tones of links.
class SoundController : public BaseSoundController {
 public:
  void Initialize(const AudioSettings& settings) override;
  void SetMuted(bool muted) override;

  // So many things may make this sound at once that the first one speaks for all of a short while.
  void PlaySoundOnUniqueSource(Game::Audio::AudioEnum id, UniqueAudioSourceType kind, float additionalBlockDuration = 0,
                               int additionalPlayCount = 0);
  void PlaySoundOnUniqueSourceForced(Game::Audio::AudioEnum id, UniqueAudioSourceType kind);
  void PlaySingleGoldSound();

 private:
  struct UniqueAudioSource {
    Ref<Engine::SoundSource> Source;
    float AudioBlockDuration = 0;
    double BlockedUntil = 0;
  };
  std::map<UniqueAudioSourceType, UniqueAudioSource> _uniqueSources;
  std::vector<AudioData> _coinSounds;
  BOOST_DESCRIBE_CLASS(SoundController, (BaseSoundController), (), (), ())
};
