#pragma once
#include <vector>

#include "foundation/managers/Singleton.h"
#include "guidance/audio/AudioSettings.h"

// The steps of a scale in whole tones.
struct Scale {
  std::vector<float> Notes;
};

// Knows how high the tone of a link is: by a scale, or by a tune that was written down.
class TuneManager : public Singleton<TuneManager> {
 public:
  bool isScaleMode = true;
  float pitchShift = 0;  // of the written tune

  void Initialize(const LinkToneSettings& settings);

  static const Scale& GetScale(ScaleType type);
  // Steps count from 1, which is the lowest tone, and climb without end.
  static float GetPitchOnScale(ScaleType type, int step);

  // Notes count from 0 and begin anew after the last.
  bool HasNote(int step) const { return step >= 0 && !_notes.empty(); }
  float GetPitch(int step) const;

 private:
  std::vector<Note> _notes;
  BOOST_DESCRIBE_CLASS(TuneManager, (Component), (isScaleMode, pitchShift), (), ())
};
