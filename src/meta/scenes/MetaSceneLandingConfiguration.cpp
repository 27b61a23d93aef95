/*
 * Leads a new player through a fixed list of landing steps, chosen by a remote sequence number.
 * Initialising appends the list for a player on level 1, and the other calls read the step under a
 * shared index or move that index on. List and index are static, so the reset has to clear both
 * together before the steps are set up again.
 */
#include "meta/scenes/MetaSceneLandingConfiguration.h"

#include "engine/data/EnumWords.h"
#include "foundation/Names.h"
#include "foundation/managers/StaticReset.h"
#include "meta/scenes/MetaSceneRemoteSettings.h"
#include "player/GlobalSaveData.h"

namespace Game::MetaScene {

namespace {

const StaticReset landingReset(&MetaSceneLandingConfiguration::ResetStaticVariables);

// A sequence number without a case gives an empty list, so the current step is None from the
// start.
std::vector<MetaSceneLandingStepType> LandingStepsOf(int sequence) {
  using enum MetaSceneLandingStepType;
  switch (sequence) {
    case 0: return {LandIntoLevel1, ForcePressLevel2};
    case 1:
    case 5: return {LandIntoLevel1, MetaTutorialForceEnter, ForceBuyMetaStep1, ForcePressLevel2};
    case 2: return {LandIntoLevel1, MetaTutorialForceEnter, ForceBuyMetaStep1};
    case 3:
    case 4: return {MetaTutorialForceEnter, ForceBuyMetaStep1, ForcePressLevel1};
    default: return {};
  }
}

}  // namespace

MetaSceneLandingStepType MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType() {
  // A negative index turns into a huge unsigned number here, so it fails the bounds check and
  // reads as None too.
  const auto index = static_cast<std::size_t>(CurrentMetaSceneLandingIndex);
  return index < metaSceneLandingStepTypes.size() ? metaSceneLandingStepTypes[index] : MetaSceneLandingStepType::None;
}

void MetaSceneLandingConfiguration::IncrementIndex() {
  ++CurrentMetaSceneLandingIndex;
  Log::Info("Reached CurrentMetaSceneLandingStepType : {}", Engine::EnumName(CurrentMetaSceneLandingStepType()));
}

bool MetaSceneLandingConfiguration::AdvancePlayButtonStep() {
  const MetaSceneLandingStepType step = CurrentMetaSceneLandingStepType();
  if (step != MetaSceneLandingStepType::ForcePressLevel1 && step != MetaSceneLandingStepType::ForcePressLevel2)
    return false;
  IncrementIndex();
  return true;
}

void MetaSceneLandingConfiguration::InitWithConfiguration() {
  if (GlobalSaveData::Level() > 1) return;
  const bool isFull = MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::Full;
  // Without the full meta option the remote sequence is ignored and sequence 0 is used, which has
  // no meta steps. The steps are appended, so a second call without a reset would double the list.
  for (const MetaSceneLandingStepType step : LandingStepsOf(isFull ? MetaSceneRemoteSettings::MetaLandingSequence : 0))
    metaSceneLandingStepTypes.push_back(step);
}

void MetaSceneLandingConfiguration::CheckForLevelValidation() {
  const int sequence = MetaSceneRemoteSettings::MetaLandingSequence;
  // The index is left alone, since an empty list reads as None at any index.
  if (GlobalSaveData::Level() > 1 && (sequence == 1 || sequence == 3 || sequence == 4))
    metaSceneLandingStepTypes.clear();
}

void MetaSceneLandingConfiguration::ResetStaticVariables() {
  metaSceneLandingStepTypes.clear();
  CurrentMetaSceneLandingIndex = 0;
}

}  // namespace Game::MetaScene
