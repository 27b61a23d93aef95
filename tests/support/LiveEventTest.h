#pragma once
#include "engine/draw/Screen.h"
#include "engine/frame/SteppedClock.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "social/teams/TeamManager.h"
#include "support/LiveServer.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrameHelper.h"

// The whole game for a player who is past the first steps, with helpers for dates and level results.
class LiveEventTest : public WholeGameTest {
 protected:
  LiveEventTest() {
    SetRemote("MetaLandingSequence", "7");  // no landing steps
    SetRemote("MetaActiveStepsForceOpenCount", "0");
    std::string order = "DL1";
    for (int level = 2; level <= 400; ++level) order += Format(",DL{}", level % 4 + 1);
    SetRemote("LevelOrder", order);
  }

  // A UTC time on a day counted from Monday, 2 March 2026.
  static DateTime Day(int day, std::chrono::minutes time = std::chrono::hours(12)) {
    using namespace std::chrono_literals;
    return std::chrono::sys_days(2026y / 3 / 2) + std::chrono::days(day) + time;
  }

  // Starts the game anew. What was not saved is lost.
  bool RestartAt(DateTime utc, std::chrono::hours localOffset = {}) {
    Kill();
    Time::UseSteppedClock(utc, localOffset);
    return Begin() && WaitFor("MenuPanel");
  }

  // The same with the server that players have.
  bool RestartLiveAt(DateTime utc, std::chrono::hours localOffset = {}) {
    return BeginLiveAt(utc, localOffset) && WaitFor("MenuPanel");
  }
  // Does not wait until the menu can be used, which a reward popup may cover.
  bool BeginLiveAt(DateTime utc, std::chrono::hours localOffset = {}) {
    Kill();
    Time::UseSteppedClock(utc, localOffset);
    _server.emplace(*World);
    return Begin();
  }

  bool BeginAtLevel(int level, DateTime utc) {
    if (!RestartAt(utc)) return false;
    Do(Format("debug level {}", level));
    SaveManager::SaveAll();
    return true;
  }

  // Both return when the menu is requested, before the rewards play.
  bool WinLevel() {
    if (!StartLevel()) return false;
    Do("debug win");
    return World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60) && LeaveSuccessPanel();
  }
  bool LoseLevel() {
    if (!StartLevel()) return false;
    Game().OnLevelFailed(true);
    World->Run(1);
    if (IsOpen("7StreakEvent_Popup")) Do("tap 7StreakEvent_Popup/top/close");
    Do("tap GameFailPanel/close");
    return WaitFor(GameState::Menu);
  }

  bool LeaveSuccessPanel() {
    World->Run(4);
    Do("tap GameSuccessPanel/continue");
    return WaitFor(GameState::Menu);
  }

  // What happens to the clocks and the game between joining an event and its reward.
  struct ClockCase {
    const char* Name;
    DateTime Joined, End;
    std::chrono::hours Offset, LaterOffset;  // of the local time
    std::chrono::hours ClockChange;
    bool IsClosedAtTheEnd, IsClosedDuringTheClaim;
  };

  void PassTheEnd(const ClockCase& clocks) {
    if (clocks.IsClosedAtTheEnd) {
      SaveManager::SaveAll();
      ASSERT_TRUE(RestartLiveAt(clocks.End + std::chrono::hours(20), clocks.LaterOffset));
    } else {
      Engine::SkipSteppedClock(std::chrono::duration<double>(clocks.End - Time::Utc()).count() - 5);
    }
    World->Run(100);
  }

  // Collects the reward in the event's popup, which `show` opens. Returns the gold.
  int ClaimAfterTheEnd(const ClockCase& clocks, const std::string& operation, const std::string& popup,
                       void (*show)()) {
    const bool isLost = clocks.IsClosedAtTheEnd || clocks.IsClosedDuringTheClaim;
    Do(Format("debug server answer {} {}", operation, isLost ? "lost" : "says {}"));
    const int before = GlobalSaveData::_playerGold;
    show();
    SaveManager::SaveAll();
    Do(Format("tap {}/collect", popup));
    if (clocks.IsClosedDuringTheClaim) {
      World->Run(1);
      EXPECT_TRUE(RestartLiveAt(Time::Utc() + std::chrono::minutes(1), clocks.LaterOffset) ||
                  IsOpen("BaseRewardEarnPopup"));
    }
    EXPECT_TRUE(CollectRewardPopup());
    World->Run(10);
    return GlobalSaveData::_playerGold - before;
  }

 private:
  std::optional<LiveServer> _server;
};
