/*
 * Keeps a list of voices, timed by a clock that stands still during a pause, and maps them to the
 * voices of a SoundOutput. Sources add entries and end them, and Step drops those that are over,
 * follows changes of pitch, begins those that are due and passes on their gain. An entry whose
 * Output is 0 is inaudible but runs and ends like the others, so the timing does not depend on the
 * mixer.
 */
#include "engine/sound/Sounds.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/device/Application.h"
#include "engine/frame/Time.h"
#include "engine/input/Dump.h"
#include "engine/sound/SoundOutput.h"

namespace Engine {

Sounds::Sounds(Loop& loop) : Service(loop) {
  loop.In(Phase::Sound).Add(this, &Sounds::Step);
  loop.Get<Application>().PauseChanged.Add(this, &Sounds::Pause);
}
// Defined here because SoundOutput is an incomplete type in the header.
Sounds::~Sounds() = default;

void Sounds::StartOutput() {
  if (!_output && !isSilent) _output = SoundOutput::Open(SoundOutput::Target::Device);
}

void Sounds::StartRecording() {
  if (_output) return Log::Error("Sounds cannot be recorded once the output has started");
  _output = SoundOutput::Open(SoundOutput::Target::Memory);
  _isRecording = _output != nullptr;
}

void Sounds::SetParameter(const std::string& name, float value) {
  _parameters[name] = std::clamp(value, Silence, Loudest);
}
float Sounds::GetParameter(const std::string& name) const {
  const auto found = _parameters.find(name);
  return found != _parameters.end() ? found->second : 0;
}

std::vector<SoundClip> Sounds::Audible() const {
  std::vector<SoundClip> clips;
  for (const Voice& voice : _voices)
    if (voice.Source && voice.Start <= Now() && !HasEnded(voice) && GainOf(voice) > 0) clips.push_back(voice.Clip);
  return clips;
}

// If the game is paused at 10 and resumed at 15, this stays at 10 during the pause and goes on
// from 15 - 5 = 10.
double Sounds::Now() const { return (_isPaused ? _pausedAt : Time::UnscaledNow()) - _pausedSeconds; }

void Sounds::Pause(bool paused) {
  if (paused)
    _pausedAt = Time::UnscaledNow();
  else
    _pausedSeconds += Time::UnscaledNow() - _pausedAt;
  _isPaused = paused;
  if (_output) _output->Pause(paused);
}

// A voice that waits for its delay stays at Position. A looping voice is not wrapped, so its
// position grows beyond the length of the clip.
double Sounds::PositionOf(const Voice& voice) const {
  return voice.Position + std::max(0.0, Now() - voice.Start) * voice.Pitch;
}
bool Sounds::HasEnded(const Voice& voice) const {
  constexpr double Tolerance = 1e-6;  // sums of frame lengths fall a little short of whole seconds
  const bool loops = !voice.IsOneShot && voice.Source && voice.Source->loop;
  return !loops && PositionOf(voice) >= voice.Clip.Length() - Tolerance;
}

// The source must still exist. A group at -20 decibels gives a factor of 0.1, an unset one 1, and
// Silence exactly 0.
float Sounds::GainOf(const Voice& voice) const {
  const SoundSource& source = *voice.Source;
  if (source.mute) return 0;
  const float decibels = source.group.empty() ? 0 : GetParameter("VolumeOf" + source.group);
  if (decibels <= Silence) return 0;
  return std::max(0.0f, source.volume) * voice.Loudness * std::pow(10.0f, decibels / 20);
}

void Sounds::Begin(Voice& voice) {
  // Set even without an output, so a sound that began before the output opened does not start late
  // from its beginning.
  voice.HasBegun = true;
  if (!_output) return;
  const bool loops = !voice.IsOneShot && voice.Source->loop;
  const auto start = [&] { return _output->Start(voice.Clip, loops, GainOf(voice), voice.Pitch); };
  if ((voice.Output = start())) return;
  // All voices are in use: take the voice of the least important sound, which continues inaudibly.
  const auto least = std::max_element(_voices.begin(), _voices.end(), [](const Voice& a, const Voice& b) {
    const auto rank = [](const Voice& v) { return v.Output && v.Source ? v.Source->priority : -1; };
    return rank(a) < rank(b);
  });
  // A higher number is less important. A new sound of priority 100 takes the voice of one with
  // 128, but between equals the older sound keeps it.
  if (!least->Output || !least->Source || least->Source->priority <= voice.Source->priority) return;
  _output->Stop(std::exchange(least->Output, 0));
  voice.Output = start();
}

void Sounds::End(Voice& voice) {
  if (!_output) return;
  const int output = std::exchange(voice.Output, 0);
  // A clip that has run its length may finish on the lagging device, while one that is cut short
  // is faded out.
  if (HasEnded(voice))
    _output->Release(output);
  else
    _output->Stop(output);
}

template <class Test>
void Sounds::EndAll(Test test) {
  // The comma operator ends a matching voice first and then reports it for removal.
  std::erase_if(_voices, [&](Voice& voice) { return test(voice) && (End(voice), true); });
}

void Sounds::Step() {
  if (_isPaused) return;
  const double now = Now();
  // This comes first because the loop below relies on every voice having a source.
  EndAll([this](const Voice& voice) { return !voice.Source || HasEnded(voice); });
  for (Voice& voice : _voices) {
    const float pitch = std::max(0.0f, voice.Source->pitch * voice.Speed);
    if (pitch != voice.Pitch) {
      // The position is fixed under the old pitch before that changes. A voice started at 10 and
      // doubled in pitch at 12 gets Position 2 and Start 12, so at 13 it is at 4. A start that
      // lies ahead is kept.
      voice.Position = PositionOf(voice);
      voice.Start = std::max(voice.Start, now);
      voice.Pitch = pitch;
    }
    if (!voice.HasBegun && voice.Start <= now) Begin(voice);
    if (voice.Output) _output->Change(voice.Output, GainOf(voice), pitch);
  }
  if (_output) _output->Step();
  if (_isRecording) _output->Render(Time::UnscaledDelta(), _recording);
}

void SoundSource::PlayAfter(double seconds) {
  Sounds& sounds = Sounds::Current();
  // Replaces the source's own clip, even one still waiting, but leaves its one-shots alone.
  Stop(true);
  if (IsEnabled() && clip)
    sounds._voices.push_back({clip, this, false, 1, sounds.Now() + std::max(0.0, seconds), 0, std::max(0.0f, pitch)});
}

void SoundSource::PlayOnce(const SoundClip& once, float loudness, float speed) {
  Sounds& sounds = Sounds::Current();
  // The speed is also stored by itself, since Step multiplies it by the source's current pitch in
  // each frame.
  if (IsEnabled() && once)
    sounds._voices.push_back({once, this, true, loudness, sounds.Now(), 0, std::max(0.0f, pitch * speed), speed});
}

void SoundSource::Stop(bool onlyClip) {
  Sounds::Current().EndAll(
      [&](const Sounds::Voice& voice) { return voice.Source == this && !(onlyClip && voice.IsOneShot); });
}

bool SoundSource::IsPlaying() const {
  const Sounds& sounds = Sounds::Current();
  return std::any_of(sounds._voices.begin(), sounds._voices.end(), [&](const Sounds::Voice& voice) {
    // An ended voice stays in the list until the next Step, so its time is checked too.
    return voice.Source == this && !voice.IsOneShot && !sounds.HasEnded(voice);
  });
}

void SoundSource::OnSwitched(bool enabled) {
  if (!enabled) return Stop();
  // Only the first time it is enabled counts as creation; enabling it again does not play the
  // clip.
  if (playsOnCreation && !_wasOn) Play();
  _wasOn = true;
}

namespace {
const DumpPart heard("sounds", [] {
  JsonValue clips = JsonValue::EmptyList();
  for (const SoundClip& clip : Sounds::Current().Audible()) clips.Append(clip.Name());
  return clips;
});
}  // namespace

}  // namespace Engine
