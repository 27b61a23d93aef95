/*
 * Plays one clip on its own source and lets a stop request take effect only after a minimum
 * duration. Play sets a timer for the clip's length; Stop with the same id replaces it by one for
 * the rest of the minimum duration. Both end in StopImmediate, which empties the source, raises
 * Stopped and frees the object for the next Play.
 */
#include "guidance/audio/SimultaneousAudioSource.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/data/EnumWords.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(SimultaneousAudioSource);

void SimultaneousAudioSource::Play(const Engine::SoundClip& clip, Game::Audio::AudioEnum id, float duration,
                                   float volume) {
  // A timer left from an earlier sound would cut off the new one.
  KillTimers();
  _audioEnum = id;
  _duration = duration;
  _startTime = Time::UnscaledNow();
  source->clip = clip;
  source->volume = volume;
  // StopImmediate deactivates the object, so it has to be active again before the source plays.
  GetObject().SetActive(true);
  source->Play();
  const auto length = static_cast<float>(clip.Length());
  _defaultStopTween = Engine::Tweens::Call(length, this, [this, length] {
    Log::Info("Special Piece {0} played clip length. Stopped. Normal Length = {1}", Engine::EnumName(_audioEnum),
              length);
    StopImmediate();
  });
  _isInUse = true;
}

void SimultaneousAudioSource::Stop(Game::Audio::AudioEnum id) {
  if (!_isInUse || id != _audioEnum || _isStopping) return;  // A sound with another id plays to its end.
  _defaultStopTween.Kill();
  _isStopping = true;
  const auto played = [this] { return static_cast<float>(Time::UnscaledNow() - _startTime); };
  const std::string name = Engine::EnumName(id);
  const auto length = static_cast<float>(source->clip.Length());
  if (played() >= _duration) {
    Log::Info("Special Piece {0} exceeded duration. Stopped. Normal Length = {1}", name, length);
    return StopImmediate();
  }
  // With a duration of 1.5 s and a request after 0.5 s, the sound goes on for one more second.
  _durationStopTween = Engine::Tweens::Call(_duration - played(), this, [this, played, name, length] {
    Log::Info("Special Piece {0} stopped at {1} of {2}. Normal Length = {3}", name, played(), _duration, length);
    StopImmediate();
  });
}

void SimultaneousAudioSource::StopImmediate() {
  _audioEnum = Game::Audio::AudioEnum::None;
  KillTimers();
  source->Stop();
  source->clip = nullptr;
  // Listeners run while the object is still active and marked as in use.
  Stopped.Raise(*this);
  GetObject().SetActive(false);
  _isInUse = false;
}

void SimultaneousAudioSource::KillTimers() {
  _defaultStopTween.Kill();
  _durationStopTween.Kill();
  // Without this reset, Stop would ignore requests for the next sound.
  _isStopping = false;
}
