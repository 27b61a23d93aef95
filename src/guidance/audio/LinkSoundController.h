#pragma once
#include "guidance/audio/BaseSoundController.h"
#include "guidance/audio/TuneManager.h"

// A link climbs a scale while it grows.
class LinkSoundController : public BaseSoundController {
 public:
  Ref<TuneManager> tuneManager;

  void Initialize(const AudioSettings& settings) override;
  void ChangeStartingNote(const Note& note);
  void PlayPitchingSound(int step);  // the length of the link

 private:
  float PitchOf(int step) const;  // 0 for none

  LinkToneSettings _tone;
  float _lowPitch = 1;
  BOOST_DESCRIBE_CLASS(LinkSoundController, (BaseSoundController), (tuneManager), (), ())
};
