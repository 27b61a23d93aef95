#pragma once
#include <string>

#include "engine/base/Describe.h"

// One sound: the name of its clip and how loud it is.
struct AudioData {
  std::string clip;
  float volume = 1;

  BOOST_DESCRIBE_CLASS(AudioData, (), (clip, volume), (), ())
};
