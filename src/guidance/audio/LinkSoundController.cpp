/*
 * Turns the length of a link into a pitch and plays the link sound with it on a pooled source. The
 * tune manager's mode decides whether the pitch comes from a scale or from its notes; either is
 * multiplied by the pitch of the starting note. Initialize must run first, as it provides the tune
 * manager.
 */
#include "guidance/audio/LinkSoundController.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(LinkSoundController);

void LinkSoundController::Initialize(const AudioSettings& settings) {
  BaseSoundController::Initialize(settings);
  _tone = settings.link;
  _lowPitch = AudioUtils::NoteToPitch(_tone.startingNote);
  if (!tuneManager) tuneManager = GetObject().Get<TuneManager>();
  if (!tuneManager) tuneManager = GetObject().Add<TuneManager>();
  tuneManager->Initialize(_tone);
}

void LinkSoundController::ChangeStartingNote(const Note& note) {
  _tone.startingNote = note;
  _lowPitch = AudioUtils::NoteToPitch(note);
  Source->pitch = _lowPitch;
}

float LinkSoundController::PitchOf(int step) const {
  if (tuneManager->isScaleMode) {
    const int octave = static_cast<int>(TuneManager::GetScale(_tone.scaleType).Notes.size());
    // Steps above the highest cycle through the last octave. With a highest step of 15 and a scale
    // of 5 notes, step 16 becomes 11, step 20 becomes 15 and step 21 becomes 11 again.
    if (step > _tone.highestStep) step = _tone.highestStep - octave + 1 + (step - _tone.highestStep - 1) % octave;
    return step <= 1 ? _lowPitch : _lowPitch * TuneManager::GetPitchOnScale(_tone.scaleType, step);
  }
  if (tuneManager->HasNote(step - 1)) return _lowPitch * tuneManager->GetPitch(step - 1);
  if (step > 0) Log::Error("There are no notes for links to play");
  return 0;
}

void LinkSoundController::PlayPitchingSound(int step) {
  const float pitch = IsMuted() ? 0 : PitchOf(step);
  const int key = pitch > 0 ? GetSourceId() : -1;
  if (key < 0) return;
  Engine::SoundSource& source = AdditionalSource(key);
  source.pitch = pitch;
  PlaySoundOnSource(source, _tone.linkSound);
  // This must follow PlaySoundOnSource, which sets the volume. It converts decibels to a factor: 3
  // dB per octave at pitch 2 gives 10^(3/20), about 1.41.
  source.volume *= std::pow(10.0f, _tone.gainPerOctave * std::min(std::log2(pitch), _tone.gainOctaves) / 20);
  // PlaySoundOnSource leaves the pitch alone, so idle sources are reset here to keep a tone's
  // pitch from carrying over.
  for (Engine::SoundSource* other : AdditionalSources())
    if (!other->IsPlaying()) other->pitch = 1;
}
