#pragma once
#include "engine/base/Describe.h"
#include "engine/draw/Sprite.h"
#include "foundation/managers/Singleton.h"
#include "meta/scenes/MetaSceneMinifiedInformation.h"

// The place that the player builds. There is none yet, only the picture behind a level.
class MetaSceneManager : public Singleton<MetaSceneManager> {
 public:
  static void CheckForInitializeAfterLoad() {}
  static bool CanEarnStar() { return true; }
  static bool CanPlayStarAnimation() { return true; }  // stars are won and spent
  Engine::Sprite GetCurrentMetaSceneInGameBackgroundSprite() const { return Engine::Sprite::Find("scenes/level"); }

  // STAND-IN: no scene is ever loaded.
  bool IsInitialSceneFetchSuccess() const { return false; }
  bool IsSceneCompleted() const { return false; }
  bool AreaAllScenesCompleted() const { return false; }
  bool IsNextMetaSceneReady() const { return false; }
  void TryLoadingNextMetaScene(bool /*showLoadingPopup*/, const Action<bool>& onComplete) { onComplete(true); }
  int GetCurrentMetaSceneTaskCount() const { return 0; }
  int GetMinimumStarToCompleteATask() const { return std::numeric_limits<int>::max(); }
  bool ShouldForceMetaButtonInEndlessLeague() const { return false; }
  bool ShouldForceMetaUpgradeBeforeEndlessLeague() const { return false; }
  std::vector<MetaSceneMinifiedInformation> MetaSceneMinifiedInformations() const { return {}; }

  BOOST_DESCRIBE_CLASS(MetaSceneManager, (Component), (), (), ())
};
