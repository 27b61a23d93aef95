#pragma once
#include "engine/sound/SoundSource.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "foundation/enums/AudioEnum.h"

// A source for the sound of one special piece. It ends with its clip, or earlier when it is asked to, but then not
// before it has been heard for its duration.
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
