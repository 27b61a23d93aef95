#pragma once
#include <map>
#include <vector>

#include "engine/sound/SoundSource.h"
#include "foundation/Names.h"
#include "guidance/audio/AudioSettings.h"

// Base of the controllers that each play one category of sounds, which is muted as a whole. One-shot sounds use the
// main source; sounds that can be stopped use a pool of additional sources.
class BaseSoundController : public Component {
 public:
  float defaultAudioLockDuration = 0.045f;  // seconds before the same clip can start again

  Event<bool> SettingChanged;  // isMuted

  virtual void Initialize(const AudioSettings& settings);

  bool IsMuted() const { return Source && Source->mute; }
  virtual void SetMuted(bool muted);
  void ToggleMute(bool muted);

  // Returns the id to pass to Stop, or -1 when nothing plays or no id was requested.
  int PlaySound(const AudioData& data, bool hasReturnId = false);
  int PlaySound(Game::Audio::AudioEnum id, bool hasReturnId = false);
  void PlaySoundWithDelay(Game::Audio::AudioEnum id, float delay);
  void Stop(int id);

  // Returns a free source, the first source when all are busy, or -1 when the pool size is 0.
  int GetSourceId();
  Engine::SoundSource& AdditionalSource(int id) const { return *_additionalSources.at(static_cast<std::size_t>(id)); }
  void PlaySoundOnSource(Engine::SoundSource& source, const AudioData& data) const;
  void PlaySoundOnSource(Engine::SoundSource& source, Game::Audio::AudioEnum id) const;

  float Volume() const { return Source->volume; }
  void UpdateAudioMixerValue(float value);  // decibels

  Ref<Engine::SoundSource> Source;

 protected:
  // Returns null for a sound without a clip.
  const AudioData* Find(Game::Audio::AudioEnum id) const;
  static float SpeedOf(const AudioData& data);  // drawn anew for each call
  Engine::SoundSource& AddSource(Object& object);
  const std::vector<Engine::SoundSource*>& AdditionalSources() const { return _additionalSources; }
  // Locks store an end time, because a delayed call could be killed with its level and never unlock the clip.
  void Lock(const Engine::SoundClip& clip, float seconds) { _lockedUntil[clip] = Time::Now() + seconds; }

 private:
  AudioDictionary _sounds;
  int _maxAdditionalSources = 0;
  std::vector<Engine::SoundSource*> _additionalSources;
  std::map<Engine::SoundClip, double> _lockedUntil;
  BOOST_DESCRIBE_CLASS(BaseSoundController, (Component), (defaultAudioLockDuration), (), ())
};
