#pragma once
#include "engine/draw/Screen.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrameHelper.h"

// The whole game with helpers that buy tasks and open scenes by touches.
class MetaSceneTest : public WholeGameTest {
 protected:
  MetaSceneTest() { SetRemote("MetaLandingSequence", "7"); }  // no landing steps

  static MetaSceneManager& Manager() { return *MetaSceneManager::Instance(); }
  static int Stars() { return GlobalSaveData::PlayerStar(); }
  static const std::vector<int>& BoughtTasks() { return MetaSceneSaveData::CompletedTaskIds(); }

  bool BeginWithStars(int stars) {
    if (!Begin()) return false;
    Do(Format("debug stars {}", stars));
    SaveManager::SaveAll();
    return WaitFor("MenuPanel");
  }
  bool Restart() {
    Kill();
    return Begin() && WaitFor("MenuPanel");
  }
  bool WaitForInput() { return World->RunUntil(&UIFrameHelper::CanUserGiveInput, 20); }

  // Returns in the frame in which the stars are taken.
  bool TapFirstTask() {
    const std::size_t before = BoughtTasks().size();
    if (!IsOpen("MetaSceneTaskPopup")) Do("tap MenuPanel/build");
    Do("tap task0/price/buy");
    return World->RunUntil([before] { return BoughtTasks().size() > before; }, 20);
  }

  // From the purchase of the last task to the start of the replay.
  bool CollectSceneReward() {
    if (!World->RunUntil([] { return IsOpen("BaseRewardEarnPopup"); }, 30)) return false;
    for (int taps = 0; taps < 40 && IsOpen("BaseRewardEarnPopup"); ++taps) {
      Do(Format("tap 540 {}", Engine::Screen::Current().Height() / 2 + 700));
      World->Run(0.5);
    }
    if (!WaitFor("MetaSceneCompletedPopup")) return false;
    World->Run(0.6);
    Do("tap MetaSceneCompletedPopup/continue");
    return !IsOpen("MetaSceneCompletedPopup");
  }

  bool UnlockNextScene() {
    const int level = MetaSceneSaveData::GetMetaSceneLevel();
    Do("tap MenuPanel/build");
    Do("tap MetaSceneUnlockNextChapterPopup/confirm");
    return World->RunUntil([level] { return MetaSceneSaveData::GetMetaSceneLevel() > level; }, 5);
  }
};
