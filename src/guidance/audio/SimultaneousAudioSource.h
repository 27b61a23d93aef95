#pragma once
#include "engine/sound/SoundSource.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "foundation/enums/AudioEnum.h"

// The audio source of one special piece. Its sound ends with the clip, or on Stop once it has played for its minimum
// duration.
class SimultaneousAudioSource : public Component {
 public:
  Ref<Engine::SoundSource> source;
  Event<SimultaneousAudioSource&> Stopped;

  bool IsInUse() const { return _isInUse; }
  Engine::SoundSource& Source() const { return *source; }
  Game::Audio::AudioEnum AudioEnum() const { return _audioEnum; }

  void Play(const Engine::SoundClip& clip, Game::Audio::AudioEnum id, float duration, float volume);
  void Stop(Game::Audio::AudioEnum id);
  void StopImmediate();

 private:
  void KillTimers();

  Game::Audio::AudioEnum _audioEnum = Game::Audio::AudioEnum::None;
  float _duration = 0;
  double _startTime = 0;
  Engine::Tween _defaultStopTween, _durationStopTween;
  bool _isInUse = false, _isStopping = false;
  BOOST_DESCRIBE_CLASS(SimultaneousAudioSource, (Component), (source), (), ())
};
