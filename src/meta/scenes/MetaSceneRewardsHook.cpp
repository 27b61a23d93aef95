#include "guidance/tutorials/TutorialManager.h"
#include "meta/rewards/MenuRewardsHook.h"
#include "meta/scenes/MetaSceneManager.h"

namespace {

bool WillForceTaskPopupOpen() {
  // The tutorials open it, so everything else would wait for it in vain without them.
  return !TutorialManager::AreTutorialsDisabled && MetaSceneSaveData::GetMetaSceneLevel() == 1 &&
         MetaSceneSaveData::ShouldForceOpenMetaActiveStep() &&
         MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::Full;
}

const MenuRewardsHook SceneRewardsHook({.CanPlayStarAnimation = &MetaSceneManager::CanPlayStarAnimation,
                                        .WillShowUIAfterRewards = &WillForceTaskPopupOpen});

}  // namespace
