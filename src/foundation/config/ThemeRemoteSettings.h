#pragma once
#include <string>

#include "engine/base/Describe.h"

// Remote config for the visual theme and the narrative.
struct ThemeRemoteSettings {
  static inline int ThemeId = 0;
  static inline std::string NarrativeConfiguration = "0-2";
  BOOST_DESCRIBE_CLASS(ThemeRemoteSettings, (), (ThemeId, NarrativeConfiguration), (), ())
};
