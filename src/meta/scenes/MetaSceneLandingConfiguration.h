#pragma once
#include "engine/base/Describe.h"

BOOST_DEFINE_ENUM_CLASS(MetaSceneLandingStepType, None, LandIntoLevel1, CutScene, MetaTutorialForceEnter,
                        ForceBuyMetaStep1, ForcePressLevel1, ForcePressLevel2)

// What leads a new player through the first minutes; nothing as yet.
class MetaSceneLandingConfiguration {
 public:
  static MetaSceneLandingStepType CurrentMetaSceneLandingStepType() { return MetaSceneLandingStepType::None; }
  static void InitWithConfiguration() {}
  static void IncrementIndex() {}
  static void ResetStaticVariables() {}
};
