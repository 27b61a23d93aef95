/*
 * Turns the step of a link tone into a pitch, either by climbing a scale or by reading a note of
 * the melody that Initialize takes from the settings.
 */
#include "guidance/audio/TuneManager.h"

#include <cmath>
#include <numeric>

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(TuneManager);

void TuneManager::Initialize(const LinkToneSettings& settings) {
  pitchShift = settings.pitchShift;
  if (settings.noteSheet) _notes = settings.noteSheet->noteList;
}

const Scale& TuneManager::GetScale(ScaleType type) {
  static const Scale scales[] = {
      {{1, 1, 0.5f, 1, 1, 1, 0.5f}},
      {{1, 0.5f, 1, 1, 0.5f, 1, 1}},
      {{1, 1, 1.5f, 1, 1.5f}},
      {{1.5f, 1, 1, 1.5f, 1}},
      {{1, 1, 0.5f, 1, 0.5f, 1.5f, 0.5f}},
      {{1, 0.5f, 1, 1, 0.5f, 1.5f, 0.5f}},
      {std::vector<float>(12, 0.5f)},
      {{1, 2.5f, 1, 1.5f, 1, 1, 0.5f, 1, 1, 1.5f}},
  };
  // The enum value is the index, so the table must keep the order of ScaleType.
  return scales[static_cast<int>(type)];
}

float TuneManager::GetPitchOnScale(ScaleType type, int step) {
  const std::vector<float>& steps = GetScale(type).Notes;
  const int count = static_cast<int>(steps.size()), climbed = std::max(step - 1, 0);
  const float cycle = std::accumulate(steps.begin(), steps.end(), 0.0f);
  // Step 9 on the first scale climbs 8 intervals: one full cycle of 6 whole tones plus 1, so 7
  // whole tones or 14 semitones.
  const float wholeTones = std::accumulate(steps.begin(), steps.begin() + climbed % count, 0.0f) +
                           static_cast<float>(climbed / count) * cycle;
  return std::pow(AudioUtils::Semitone, 2 * wholeTones);
}

float TuneManager::GetPitch(int step) const {
  // The modulo needs at least one note, which HasNote checks.
  return AudioUtils::NoteToPitch(_notes[static_cast<std::size_t>(step) % _notes.size()]) + pitchShift;
}
