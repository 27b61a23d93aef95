#pragma once
#include <map>

#include "guidance/audio/BaseSoundController.h"

// Plays all sound effects except the link tones.
class SoundController : public BaseSoundController {
 public:
  void Initialize(const AudioSettings& settings) override;
  void SetMuted(bool muted) override;

  // For sounds that many objects request at once: the first request plays and blocks the source for a short time.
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
