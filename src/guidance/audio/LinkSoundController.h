#pragma once
#include "guidance/audio/BaseSoundController.h"
#include "guidance/audio/TuneManager.h"

// Plays a higher tone of a scale for each piece that joins a link.
class LinkSoundController : public BaseSoundController {
 public:
  Ref<TuneManager> tuneManager;

  void Initialize(const AudioSettings& settings) override;
  void ChangeStartingNote(const Note& note);
  void PlayPitchingSound(int step);  // `step` is the length of the link.

 private:
  float PitchOf(int step) const;  // 0 when the step has no tone

  LinkToneSettings _tone;
  float _lowPitch = 1;
  BOOST_DESCRIBE_CLASS(LinkSoundController, (BaseSoundController), (tuneManager), (), ())
};
