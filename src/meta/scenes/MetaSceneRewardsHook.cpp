#include "meta/rewards/MenuRewardsHook.h"
#include "meta/scenes/MetaSceneManager.h"

namespace {

// STAND-IN: WillShowUIAfterRewards for the task popup that is forced open in the first scene.
const MenuRewardsHook SceneRewardsHook({.CanPlayStarAnimation = [] {
  return MetaSceneManager::CanPlayStarAnimation();
}});

}  // namespace
