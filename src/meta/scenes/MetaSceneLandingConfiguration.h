#pragma once
#include <vector>

#include "engine/base/Describe.h"

BOOST_DEFINE_ENUM_CLASS(MetaSceneLandingStepType, None, LandIntoLevel1, CutScene, MetaTutorialForceEnter,
                        ForceBuyMetaStep1, ForcePressLevel1, ForcePressLevel2)

namespace Game::MetaScene {

// The steps that lead a new player through the first minutes, and the position reached in them. Tutorials and screens
// read the current step and advance it. Nothing here is saved.
class MetaSceneLandingConfiguration {
 public:
  static inline std::vector<MetaSceneLandingStepType> metaSceneLandingStepTypes;
  static inline int CurrentMetaSceneLandingIndex = 0;

  static MetaSceneLandingStepType CurrentMetaSceneLandingStepType();  // None past the end
  static void IncrementIndex();
  // Advances when the current step leads the player to the play button, and says whether it did.
  static bool AdvancePlayButtonStep();

  static void InitWithConfiguration();  // appends the steps for a player on level 1
  static void CheckForLevelValidation();
  static bool HasCutScene() { return false; }
  static void ResetStaticVariables();
};

}  // namespace Game::MetaScene

using Game::MetaScene::MetaSceneLandingConfiguration;
