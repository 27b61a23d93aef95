/*
 * Plays sounds by id or by data through one main source and a pool of additional sources that
 * grows on demand. Initialize has to run first, because it copies the sound table and makes sure
 * that the main source exists. PlaySound checks mute, clip and lock, then plays a one-shot on the
 * main source or takes a pooled source, whose index is the id for Stop. Sources are only added to
 * the pool, so an index stays valid.
 */
#include "guidance/audio/BaseSoundController.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Random.h"
#include "engine/objects/Object.h"
#include "engine/sound/Sounds.h"

float BaseSoundController::SpeedOf(const AudioData& data) {
  // The spread is in semitones and twelve of them double the speed: a draw of 12 gives 2, a draw
  // of -12 gives 0.5.
  return data.pitchSpread > 0 ? std::exp2(Engine::VisualRandom().Range(-data.pitchSpread, data.pitchSpread) / 12) : 1;
}

void BaseSoundController::Initialize(const AudioSettings& settings) {
  _sounds = settings.sounds;
  _maxAdditionalSources = settings.maxAdditionalSourceCount;
  if (!Source) Source = GetObject().Get<Engine::SoundSource>();
  if (!Source) Source = GetObject().Add<Engine::SoundSource>();
  Source->playsOnCreation = false;
  // The maximum also caps the initial count. A repeated call adds only the sources that are still
  // lacking.
  while (static_cast<int>(_additionalSources.size()) <
         std::min(settings.initialAdditionalSourceCount, _maxAdditionalSources))
    _additionalSources.push_back(&AddSource(GetObject()));
}

Engine::SoundSource& BaseSoundController::AddSource(Object& object) {
  auto& source = object.Add<Engine::SoundSource>();
  // A new source takes over the group and mute state of the main one, so a source added while
  // muted stays silent.
  source.group = Source->group;
  source.mute = Source->mute;
  source.SetOn(!source.mute);
  return source;
}

void BaseSoundController::SetMuted(bool muted) {
  const auto set = [muted](Engine::SoundSource& source) {
    source.mute = muted;
    source.SetOn(!muted);
  };
  set(*Source);
  for (Engine::SoundSource* source : _additionalSources) set(*source);
}

void BaseSoundController::ToggleMute(bool muted) {
  // Despite the name this sets the given state. It comes before the event so that listeners see
  // the new state; MusicController starts its loop from there, which it refuses while muted.
  SetMuted(muted);
  SettingChanged.Raise(muted);
}

const AudioData* BaseSoundController::Find(Game::Audio::AudioEnum id) const {
  const auto found = _sounds.find(id);
  return found != _sounds.end() && found->second.clip ? &found->second : nullptr;
}

int BaseSoundController::PlaySound(Game::Audio::AudioEnum id, bool hasReturnId) {
  const AudioData* data = Find(id);
  return data ? PlaySound(*data, hasReturnId) : -1;
}

int BaseSoundController::PlaySound(const AudioData& data, bool hasReturnId) {
  // The lock belongs to the clip, so two ids with the same clip block each other. With the default
  // of 0.045 s, a clip started at 10 s is refused until 10.045 s. A clip without an entry gets an
  // end time of 0.
  if (IsMuted() || !data.clip || Time::Now() < _lockedUntil[data.clip]) return -1;
  int key = -1;
  if (hasReturnId) {
    key = GetSourceId();
    if (key < 0) return key;
    PlaySoundOnSource(AdditionalSource(key), data);
  } else {
    // Only this branch applies the random pitch; a pooled source keeps the pitch it has.
    Source->PlayOnce(data.clip, data.volume, SpeedOf(data));
  }
  Lock(data.clip, defaultAudioLockDuration);
  return key;
}

void BaseSoundController::PlaySoundOnSource(Engine::SoundSource& source, Game::Audio::AudioEnum id) const {
  if (const AudioData* data = Find(id)) PlaySoundOnSource(source, *data);
}

void BaseSoundController::PlaySoundOnSource(Engine::SoundSource& source, const AudioData& data) const {
  if (IsMuted()) return;
  source.volume = data.volume;
  source.clip = data.clip;
  source.Play();
}

void BaseSoundController::PlaySoundWithDelay(Game::Audio::AudioEnum id, float delay) {
  const AudioData* data = Find(id);
  // A delayed sound reserves its source now and neither checks nor sets the clip's lock.
  const int key = data && !IsMuted() ? GetSourceId() : -1;
  if (key < 0) return;
  Engine::SoundSource& source = AdditionalSource(key);
  source.clip = data->clip;
  source.volume = data->volume;
  source.loop = false;
  source.PlayAfter(delay);
}

void BaseSoundController::Stop(int id) {
  if (id >= 0 && id < static_cast<int>(_additionalSources.size())) AdditionalSource(id).Stop();
}

int BaseSoundController::GetSourceId() {
  const auto free = std::find_if(_additionalSources.begin(), _additionalSources.end(),
                                 [](auto* source) { return !source->IsPlaying(); });
  if (free != _additionalSources.end()) return static_cast<int>(free - _additionalSources.begin());
  if (static_cast<int>(_additionalSources.size()) >= _maxAdditionalSources) {
    // With the pool full and busy, the first source is taken over. An id of 0 returned earlier
    // then refers to the new sound.
    if (!_additionalSources.empty()) return 0;
    Log::Error("{} may have no further sound sources", GetObject().Name());
    return -1;
  }
  _additionalSources.push_back(&AddSource(GetObject()));
  return static_cast<int>(_additionalSources.size()) - 1;
}

void BaseSoundController::UpdateAudioMixerValue(float value) {
  using Engine::Sounds;
  if (!Source->group.empty())
    Sounds::Current().SetParameter("VolumeOfSound", std::clamp(value, Sounds::Silence, Sounds::Loudest));
}
