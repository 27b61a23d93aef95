/*
 * Checks the tools around the game: the debug panel, replays, error reports, the automatic player
 * and the animation tester. They are operated as a user would, by keys, taps and script lines.
 * What matters besides their results is what they leave untouched, such as the player's level, the
 * speed of time and the number of stored reports.
 */
#include "app/debug/ApsManager.h"
#include "app/debug/ErrorReportFiles.h"
#include "board/grid/BoardSettings.h"
#include "engine/assets/Templates.h"
#include "engine/device/DeviceOverlay.h"
#include "engine/input/Seen.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/storage/Files.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/GameFlowSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/util/UserUtils.h"
#include "support/AssetFolder.h"
#include "support/ReplayTest.h"
#include "support/ShowsScreen.h"

namespace {

using DebugToolsTest = ReplayTest;

TEST_F(DebugToolsTest, ThePanelOpensOnlyWhenAllowedAndPausesTheGame) {
  ShowsScreen("HapticTestPanel");
  World->Get<Engine::DeviceOverlay>();
  Engine::DebugPanel& panel = Engine::DebugPanel::Current();
  ASSERT_TRUE(Begin());
  Do("key f1");
  EXPECT_FALSE(panel.IsOpen());

  // The panel is allowed for listed users, and the signal makes the game look at the list again.
  // Before that the same key did nothing.
  RemoteConfigs::AdminUserIds = UserUtils::UserId();
  Signals::Get<UserDataUpdatedByBackend>().Dispatch();
  Do("key f1");
  EXPECT_EQ(Time::Scale(), 0);
  const auto canTap = [](const char* name) { return Engine::TouchablePoint(*Engine::FindActive(name).at(0)); };
  // Scrolls until both buttons of the level row can be touched, and gives up after 30 drags so
  // that a missing row can't hang the test.
  for (int drags = 0; drags < 30 && !(canTap("level/edit") && canTap("level/more")); ++drags) {
    Do("drag 150 1300 150 1150");
    Do("wait 4");  // until the list has stopped
  }
  // The typed 12 becomes the level and "more" adds one, hence 13.
  for (const char* line : {"tap level/edit", "type 12", "key enter", "tap level/more", "key back"}) Do(line);
  EXPECT_EQ(GlobalSaveData::Level(), 13);
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_FALSE(IsOpen("GameQuitPopup")) << "the back key only closes the panel";

  Do("debug haptic-test");
  World->Run(0.5);
  EXPECT_TRUE(IsOpen("HapticTestPanel"));
}

TEST_F(DebugToolsTest, ARecordedLevelIsReplayedToTheSameEnd) {
  ASSERT_TRUE(Begin());
  ExpectSameCourseWhenReplayed("DL19", 1, false, 1.0f / 47);
  EXPECT_THAT(ErrorReportFiles::List(), testing::SizeIs(1)) << "a replay writes no report";
  Do("debug start");
  EXPECT_FALSE(ErrorReport::IsActiveTest) << "the next level is the player's again";
}

TEST_F(DebugToolsTest, ALoggedErrorWritesAReportAndOnlyTheNewestAreKept) {
  // Twenty unreadable reports, 1910 to 1929, fill the folder. The replay fails on them, and the
  // new report makes 21, so the oldest goes and 1911 is first.
  for (int i = 10; i < 30; ++i) Engine::Files::Write(Format("error-reports/19{}.json", i), "broken");
  ASSERT_TRUE(Begin());
  EXPECT_THROW(Do("debug replay"), std::runtime_error);
  Do("debug record on");
  ASSERT_TRUE(StartLevel());
  Log::Error("A board error");
  // Takes the deliberate error off the list of errors. The report itself is looked for after the
  // frames that follow.
  TakeErrors();
  World->Run(0.1);
  const std::vector<std::string> names = ErrorReportFiles::List();
  ASSERT_EQ(names.size(), 20u);
  EXPECT_EQ(names.front(), "1911.json");
  EXPECT_EQ(ErrorReportFiles::Read("").setUp.levelId, "DL1");
}

TEST_F(DebugToolsTest, TheAutomaticPlayerCountsItsMovesAndLeavesThePlayersLevelAlone) {
  ASSERT_TRUE(Begin());
  Do("debug level 6");
  for (const char* followsHints : {"on", "off"}) {
    Do(Format("debug robot-follows-hints {}", followsHints));
    Do("debug robot 2");
    ASSERT_TRUE(World->RunUntil([] { return !ApsManager::isActive; }, 200));
    // Two runs were asked for, so there are two counts, each from 2 to 59 moves.
    const auto wonInTime = testing::AllOf(testing::Gt(1), testing::Lt(60));
    EXPECT_THAT(ApsManager::Instance()->MovesOfRuns(), testing::ElementsAre(wonInTime, wonInTime));
    EXPECT_EQ(GlobalSaveData::Level(), 6);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(BoardSettings::IsTesterModeActive);
  }
}

TEST_F(DebugToolsTest, TheAnimationTesterPlaysAndStopsASkeletonByKeys) {
  const AssetFolder assets;
  assets.Write("skeletons/wave.json", R"({"bones": {"root": {}}, "clips": {"wave": {"duration": 0.3}}})");
  assets.Write("templates/Tester.json", R"({
    "components": [{"type": "SpineGAnimationTester", "fields": {"skeletonGraphic": "@figure"}}],
    "children": [{"name": "figure", "active": false, "rect": {"size": [9, 9]},
                  "components": [{"type": "SkeletonGraphic", "fields": {"data": "wave"}}]}]})");
  Object& figure = *Engine::Templates::Find("Tester")->Copy().Find("figure");
  // The wait of one second is longer than the clip of 0.3, yet the figure must still be active
  // with a current animation. It starts out inactive, so the key must have shown it.
  for (const char* line : {"key g", "key g", "wait 1"}) Do(line);
  EXPECT_TRUE(figure.IsActive());
  EXPECT_TRUE(figure.Get<Engine::SkeletonGraphic>()->Current());
  Do("key h");
  EXPECT_FALSE(figure.IsActive());
}

}  // namespace
