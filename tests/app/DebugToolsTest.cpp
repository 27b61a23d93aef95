#include "app/debug/ApsManager.h"
#include "app/debug/ErrorReportFiles.h"
#include "app/debug/autoplay/AutoPlayer.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/items/Cell.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/base/Random.h"
#include "engine/data/Files.h"
#include "engine/device/DeviceOverlay.h"
#include "engine/draw/Drawing.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/signals/GameFlowSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/util/UserUtils.h"
#include "support/WholeGameTest.h"

using Game::EventSystem::ProgressiveEvent::EventRewardType;

namespace {

class DebugToolsTest : public WholeGameTest {
 protected:
  static BoardManager& Board() { return *BoardManager::Instance(); }
  static std::string Standing() {
    const Level& level = *LevelManager::Instance()->CurrentLevel();
    std::string text = Format("{}: {} moves, missions", level.id, level.RemainingMoveCount());
    for (const auto& mission : level.missions) text += Format(" {}", mission->count);
    text += ", items";
    for (const auto& cell : BoardUtils::AllBoardCells) text += Format(" {}", cell->Cell ? cell->Cell->ItemId() : 0);
    return text;
  }
};

TEST_F(DebugToolsTest, ThePanelOpensOnlyWhenAllowedAndPausesTheGame) {
  World->Get<Engine::DeviceOverlay>();
  Engine::DebugPanel& panel = Engine::DebugPanel::Current();
  ASSERT_TRUE(Begin());
  Do("key f1");
  EXPECT_FALSE(panel.IsOpen());

  RemoteConfigs::AdminUserIds = UserUtils::UserId();
  Signals::Get<UserDataUpdatedByBackend>().Dispatch();
  Do("key f1");
  EXPECT_EQ(Time::Scale(), 0);
  for (const char* line : {"tap level/edit", "type 12", "key enter", "tap level/more", "key back"}) Do(line);
  EXPECT_EQ(GlobalSaveData::Level(), 13);
  EXPECT_EQ(Time::Scale(), 1);
  EXPECT_FALSE(IsOpen("GameQuitPopup")) << "the back key only closes the panel";

  Do("debug haptic-test");
  EXPECT_TRUE(WaitFor("HapticTestPanel"));
}

TEST_F(DebugToolsTest, ARecordedLevelWithBoostersAndAContinueIsReplayedToTheSameEnd) {
  ASSERT_TRUE(Begin());
  Do("debug record on");
  Do("debug level 30");
  Do("debug win-streak 2");
  GlobalSaveData::RocketBooster.isSelected = true;
  GlobalSaveData::RocketBooster.boosterCount = 1;
  LevelManager::Instance()->CreateLevel("DL19");
  LevelManager::Instance()->CurrentLevel()->SetRemainingMoveCount(
      LevelManager::Instance()->CurrentLevel()->maxMoveCount = 4);
  ASSERT_TRUE(StartLevel());
  AutoPlayer player(*World);
  player.Strategy = Strategies::ForTheMissions(8);
  ASSERT_EQ(player.Play(), BoardState::OutOfMove);
  Board().ContinueWithExtraMove(3, {EventRewardType::RocketBooster}, DiffInfo{});
  player.IsHasty = true;
  ASSERT_EQ(player.Play(), BoardState::OutOfMove);
  const std::string recorded = Standing();
  ASSERT_THAT(ErrorReportFiles::List(), testing::SizeIs(1));

  Do("debug level 2");
  Engine::Random().Seed(99);
  Do("debug replay");
  ASSERT_TRUE(World->RunUntil([] { return Board().BoardState == BoardState::OutOfMove; }, 120));
  EXPECT_EQ(Standing(), recorded);

  Do("debug start");
  EXPECT_FALSE(ErrorReport::IsActiveTest) << "the next level is the player's again";
}

TEST_F(DebugToolsTest, ALoggedErrorWritesAReportAndOnlyTheNewestAreKept) {
  for (int i = 10; i < 30; ++i) Engine::Files::Write(Format("error-reports/19{}.json", i), "broken");
  ASSERT_TRUE(Begin());
  EXPECT_THROW(Do("debug replay"), std::runtime_error);
  Do("debug record on");
  ASSERT_TRUE(StartLevel());
  Log::Error("A board error");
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
    const auto wonInTime = testing::AllOf(testing::Gt(1), testing::Lt(60));
    EXPECT_THAT(ApsManager::Instance()->MovesOfRuns(), testing::ElementsAre(wonInTime, wonInTime));
    EXPECT_EQ(GlobalSaveData::Level(), 6);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(BoardSettings::IsTesterModeActive);
  }
}

}  // namespace
