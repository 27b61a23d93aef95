/*
 * Gives each configured kind of unique sound its own source, with a time stamp that lets one
 * request through and drops those that follow too soon. Initialize fills the map from the
 * settings, and both unique-source functions look the kind up there, so a kind without settings
 * stays silent. Finding clips and ordinary playback are left to the base class.
 */
#include "guidance/audio/SoundController.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"

ENGINE_COMPONENT(SoundController);

void SoundController::Initialize(const AudioSettings& settings) {
  BaseSoundController::Initialize(settings);
  _coinSounds = settings.coinSounds;
  Object& parent = Object::New("unique sources", &GetObject());
  for (const auto& [kind, unique] : settings.uniqueAudioSources) {
    Engine::SoundSource& source = AddSource(parent);
    source.priority = unique.priority;
    source.volume = Source->volume;
    _uniqueSources[kind] = {source, unique.audioBlockDuration};
  }
}

void SoundController::SetMuted(bool muted) {
  BaseSoundController::SetMuted(muted);
  for (const auto& [kind, unique] : _uniqueSources) {
    unique.Source->mute = muted;
    unique.Source->SetOn(!muted);
  }
}

void SoundController::PlaySoundOnUniqueSource(Game::Audio::AudioEnum id, UniqueAudioSourceType kind,
                                              float additionalBlockDuration, int additionalPlayCount) {
  const AudioData* data = Find(id);
  const auto found = _uniqueSources.find(kind);
  if (IsMuted() || !data || found == _uniqueSources.end() || Time::Now() < found->second.BlockedUntil) return;
  UniqueAudioSource& unique = found->second;
  // With a block of 0.1 s and an addition of 0.2 s, requests for this kind are dropped for the
  // next 0.3 s.
  const float seconds = unique.AudioBlockDuration + additionalBlockDuration;
  unique.BlockedUntil = Time::Now() + seconds;
  // The loop runs once more than additionalPlayCount, so 0 starts the clip once and 2 starts it
  // three times.
  for (int i = 0; i <= additionalPlayCount; ++i) unique.Source->PlayOnce(data->clip, data->volume, SpeedOf(*data));
  Lock(data->clip, seconds);
}

// Neither reads nor moves BlockedUntil, so it plays during a block and leaves that block as it
// was.
void SoundController::PlaySoundOnUniqueSourceForced(Game::Audio::AudioEnum id, UniqueAudioSourceType kind) {
  const AudioData* data = Find(id);
  const auto found = _uniqueSources.find(kind);
  if (!IsMuted() && data && found != _uniqueSources.end()) found->second.Source->PlayOnce(data->clip, data->volume);
}

void SoundController::PlaySingleGoldSound() {
  if (!_coinSounds.empty())
    PlaySound(
        _coinSounds[static_cast<std::size_t>(Engine::VisualRandom().Range(0, static_cast<int>(_coinSounds.size())))]);
}
