#pragma once
#include "engine/base/Describe.h"
#include "engine/sound/SoundClip.h"

// A sound clip with its volume.
struct AudioData {
  Engine::SoundClip clip;
  float volume = 1;

  BOOST_DESCRIBE_CLASS(AudioData, (), (clip, volume), (), ())
};
