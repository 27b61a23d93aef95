#pragma once
#include "engine/base/Describe.h"
#include "engine/sound/SoundClip.h"

// A sound clip with its volume.
struct AudioData {
  Engine::SoundClip clip;
  float volume = 1;
  float pitchSpread = 0;  // semitones by which its pitch differs at random, so that repeats do not sound mechanical

  BOOST_DESCRIBE_CLASS(AudioData, (), (clip, volume, pitchSpread), (), ())
};
