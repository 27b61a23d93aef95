#include "meta/rewards/MenuRewardsHook.h"
#include "meta/scenes/MetaSceneManager.h"

namespace {

bool WillForceTaskPopupOpen() {
  return MetaSceneSaveData::GetMetaSceneLevel() == 1 && MetaSceneSaveData::ShouldForceOpenMetaActiveStep() &&
         MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::Full;
}

const MenuRewardsHook SceneRewardsHook({.CanPlayStarAnimation = &MetaSceneManager::CanPlayStarAnimation,
                                        .WillShowUIAfterRewards = &WillForceTaskPopupOpen});

}  // namespace
