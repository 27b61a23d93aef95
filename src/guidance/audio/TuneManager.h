#pragma once
#include <vector>

#include "foundation/managers/Singleton.h"
#include "guidance/audio/AudioSettings.h"

// The steps of a scale in whole tones.
struct Scale {
  std::vector<float> Notes;
};

// Computes the pitch of a link tone from a scale or from a melody.
class TuneManager : public Singleton<TuneManager> {
 public:
  bool isScaleMode = true;
  float pitchShift = 0;  // applies to the melody

  void Initialize(const LinkToneSettings& settings);

  static const Scale& GetScale(ScaleType type);
  // Step 1 is the lowest tone; there is no upper limit.
  static float GetPitchOnScale(ScaleType type, int step);

  // The note index starts at 0 and wraps around after the last note.
  bool HasNote(int step) const { return step >= 0 && !_notes.empty(); }
  float GetPitch(int step) const;

 private:
  std::vector<Note> _notes;
  BOOST_DESCRIBE_CLASS(TuneManager, (Component), (isScaleMode, pitchShift), (), ())
};
