#pragma once
#include <map>
#include <vector>

#include "engine/sound/SoundSource.h"
#include "foundation/Names.h"
#include "guidance/audio/AudioSettings.h"

// The sounds of one kind, which the player can switch off together. Those that nobody has to stop sound from one
// source, all others from a pool of further ones.
class BaseSoundController : public Component {
 public:
  float defaultAudioLockDuration = 0.045f;  // the same clip does not start twice within it

  Event<bool> SettingChanged;  // isMuted

  virtual void Initialize(const AudioSettings& settings);

  bool IsMuted() const { return Source && Source->mute; }
  virtual void SetMuted(bool muted);
  void ToggleMute(bool muted);

  // Gives the key with which Stop ends it, -1 when nothing plays or no key was wanted.
  int PlaySound(const AudioData& data, bool hasReturnId = false);
  int PlaySound(Game::Audio::AudioEnum id, bool hasReturnId = false);
  void PlaySoundWithDelay(Game::Audio::AudioEnum id, float delay);
  void Stop(int id);

  // A source that is free, or the first one when there are no more; -1 when there may be none at all.
  int GetSourceId();
  Engine::SoundSource& AdditionalSource(int id) const { return *_additional.at(static_cast<std::size_t>(id)); }
  void PlaySoundOnSource(Engine::SoundSource& source, const AudioData& data) const;
  void PlaySoundOnSource(Engine::SoundSource& source, Game::Audio::AudioEnum id) const;

  float Volume() const { return Source->volume; }
  void SetVolume(float volume) { Source->volume = volume; }
  void UpdateAudioMixerValue(float value);  // decibels

  Ref<Engine::SoundSource> Source;

 protected:
  // None for a sound without a clip.
  const AudioData* Find(Game::Audio::AudioEnum id) const;
  Engine::SoundSource& AddSource(Object& object);
  const std::vector<Engine::SoundSource*>& AdditionalSources() const { return _additional; }
  // By the clock, since a delayed call could be killed with its level and leave the clip locked for good.
  void Lock(const Engine::SoundClip& clip, float seconds) { _lockedUntil[clip] = Time::Now() + seconds; }

 private:
  AudioDictionary _sounds;
  int _mostAdditional = 0;
  std::vector<Engine::SoundSource*> _additional;
  std::map<Engine::SoundClip, double> _lockedUntil;
  BOOST_DESCRIBE_CLASS(BaseSoundController, (Component), (defaultAudioLockDuration), (), ())
};
