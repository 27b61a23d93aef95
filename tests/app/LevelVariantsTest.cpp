/*
 * Checks levels that depart from the ordinary order or move count: connect puzzles, bonus levels,
 * and levels whose moves follow the player's recent tries. Remote settings are static, so the
 * tests write them directly and then create the level or announce that loading is complete. Moves
 * are drawn on the real board, and the outcome is read from the board, the current level and the
 * save data.
 */
#include "app/debug/autoplay/AutoPlayer.h"
#include "board/connect_items/ConnectItemsGameModeController.h"
#include "board/connect_items/ConnectItemsGameModeRemoteSettings.h"
#include "board/difficulty/RdsManager.h"
#include "board/difficulty/RdsRemoteConfigs.h"
#include "board/difficulty/RdsSaveData.h"
#include "board/level/BonusLevel.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "support/WholeGameTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class LevelVariantsTest : public WholeGameTest {
 protected:
  static BoardManager& Board() { return *BoardManager::Instance(); }
  static Level& Current() { return *LevelManager::Instance()->CurrentLevel(); }
  // Announces values that a test has written itself. It has to come after the writing, since the
  // listeners work from what they find then.
  static void ApplyRemoteValues() { MarketingSDK::RemoteConfig().OnLoadingCompleted.Raise(); }

  // In CI3 the red pair lies at (2, 5) and (5, 5), the blue pair at (3, 7) and (4, 3).
  void StartConnectLevel() {
    ASSERT_TRUE(Begin());
    // Set before the debug command, which creates level 5 and would otherwise give the ordinary
    // level.
    ConnectItemsGameModeRemoteSettings::ConnectLevelActive = true;
    Do("debug level 5");
    ASSERT_EQ(Current().id, "CI3");
    ASSERT_TRUE(StartLevel());
  }
  void Draw(const std::vector<Vec2Int>& cells) { AutoPlayer(*World).Draw(cells); }
  void ConnectRed() { Draw({{2, 5}, {3, 5}, {4, 5}, {5, 5}}); }
  // Puts the state of a connect level into one line. It reads two missions, so it fits only levels
  // that have both; a count falls from 2 to 0 when its pair is connected.
  static std::string Standing() {
    return Format("{} moves, {} red, {} blue{}", Current().RemainingMoveCount(), Current().missions[0]->count,
                  Current().missions[1]->count, Board().crossMarkContainer->IsActive() ? ", cross" : "");
  }
};

TEST_F(LevelVariantsTest, AWonConnectLevelPaysGoldAndGivesWayToTheOrdinaryLevel) {
  StartConnectLevel();
  const int gold = GlobalSaveData::PlayerGold();
  ConnectRed();
  EXPECT_EQ(Standing(), "4 moves, 0 red, 2 blue");
  Draw({{3, 7}, {6, 7}, {7, 5}, {6, 3}, {4, 3}});  // beside the board the trail slides along its edge
  EXPECT_EQ(Standing(), "3 moves, 0 red, 0 blue");
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + 50);

  ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  Signals::Get<MenuShownAfterLevelFinished>().Dispatch(true);
  // Winning the puzzle does not raise the level number. The ordinary level 5 is still to be
  // played.
  EXPECT_EQ(GlobalSaveData::Level(), 5);
  EXPECT_EQ(Current().id, "DL5");
}

// The moves fall to 4 and 3 by two failed drags, to 2 by the red connection, to 1 by crossing it
// and to 0 by tapping it. The tap also breaks the connection, so red is back at 2.
TEST_F(LevelVariantsTest, EveryAbandonedDragAndBrokenConnectionCostsAMove) {
  StartConnectLevel();
  Draw({{2, 5}, {2, 3}});
  EXPECT_EQ(Standing(), "4 moves, 2 red, 2 blue") << "released on an empty cell";
  Draw({{2, 5}, {3, 7}});
  EXPECT_EQ(Standing(), "3 moves, 2 red, 2 blue, cross") << "reached another colour";
  World->Run(0.3);
  ConnectRed();
  Draw({{3, 7}, {4, 4}, {4, 3}});
  World->Run(0.3);
  EXPECT_EQ(Standing(), "1 moves, 0 red, 2 blue, cross") << "crossed the red trail";
  World->Run(0.3);
  Draw({{1, 2}, {2, 2}});
  EXPECT_EQ(Standing(), "1 moves, 0 red, 2 blue") << "no drag began";
  Draw({{4, 5}});
  EXPECT_EQ(Standing(), "0 moves, 2 red, 2 blue, cross") << "tapped the red trail";
  EXPECT_EQ(Board().BoardState, BoardState::OutOfMove);
}

TEST_F(LevelVariantsTest, ASkippedConnectLevelIsNotOfferedAgainAndCostsNoLife) {
  StartConnectLevel();
  ConnectRed();
  Signals::Get<ConnectItemGameModeSkipClicked>().Dispatch();
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  EXPECT_EQ(Current().id, "DL5");
  EXPECT_TRUE(GlobalSaveData::_isGameplayFinished);
}

TEST_F(LevelVariantsTest, InvalidEntriesOfTheConnectLevelListAreSkipped) {
  using Settings = ConnectItemsGameModeRemoteSettings;
  std::string id;
  // An entry is a level number and an id joined by an underscore. The first has no number and the
  // second no id, so each is reported, and level 10 still finds CI1 in the third.
  Settings::ConnectLevelInfo = "x_CI3,10,10_CI1";
  EXPECT_FALSE(Settings::IsGivenLevelAConnectLevel(10, id));
  Settings::ConnectLevelActive = true;
  EXPECT_TRUE(Settings::IsGivenLevelAConnectLevel(10, id));
  EXPECT_EQ(id, "CI1");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("x_CI3"), HasSubstr("\"10\"")));
}

TEST_F(LevelVariantsTest, ABonusLevelThatIsLeftEarlyIsWonWithTheCoinsCollected) {
  ASSERT_TRUE(Begin());
  LevelJson json;
  json.id = "T";
  json.difficulty = "B";
  json.boardSize = "4,2";
  json.maxMoveCount = 9;
  // Eight entries for 4 x 2 cells. Three of them are 1035, the target of the mission, which agrees
  // with the 3 gold gained below.
  json.boardCellMetas = "!1035,1035,1035,G,R,R,R,B";
  json.missions = "0_1035";
  json.defaultPieceWeights = "R:1";
  json.columnRules = "1,1,1,1";
  LevelManager::Instance()->GetLevelWithTestTxt(LevelJson::DeserializeLevelFromLevelJson(json));
  ASSERT_TRUE(StartLevel());
  const int gold = GlobalSaveData::PlayerGold();
  Draw({{0, 0}, {1, 0}, {2, 0}});
  ASSERT_TRUE(WaitForTurn());

  Signals::Get<UI::Panels::Board::BoardOptionsStateChangeSignal>().Dispatch(true);
  Signals::Get<QuittingBonusLevel>().Dispatch();
  ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + 3);
  EXPECT_EQ(GlobalSaveData::Level(), 2);
}

TEST_F(LevelVariantsTest, TheMoveCountFollowsRecentTriesWithinItsLimits) {
  ASSERT_TRUE(Begin());
  RdsRemoteConfigs::RdsActive = true;
  // The last number belongs to the current level and the one before it to the previous level. So
  // in {2, 1} the 2 is recent and lifts 25 moves to 28, while as the oldest of six it gives only
  // 26. Nine tries everywhere stop at 30, and no tries against 3.5 expected lower 20 to 18.
  const struct {
    int level, ownMoves;
    std::vector<float> tries;
    float expectedTries;
    int moves;
  } cases[] = {
      {30, 25, {1, 1, 1, 1, 1, 9}, 1, 25},  // the current level's tries do not count
      {30, 25, {2, 1}, 1, 28},              // missing levels count as one try
      {30, 25, {2, 1, 1, 1, 1, 1}, 1, 26},  // an old level weighs less
      {60, 25, {2, 1}, 1, 26},
      {30, 25, {9, 9, 9, 9, 9, 1}, 1, 30},
      {120, 20, {}, 3.5f, 18},
      {30, 14, {}, 9, 13},
      {30, 10, {9, 9, 9, 9, 9, 1}, 1, 10},  // the floor does not lift a short level
  };
  for (const auto& [level, ownMoves, tries, expectedTries, moves] : cases) {
    RdsSaveData::LastTryCounts = tries;
    // 200 entries cover the highest level of the table, 120.
    RdsRemoteConfigs::RdsExpectedOverrideAllValues.assign(200, expectedTries);
    ApplyRemoteValues();
    EXPECT_EQ(RdsManager::GetMoveCountForCurrentLevel(level, ownMoves), moves) << testing::PrintToString(tries);
  }
  RdsRemoteConfigs::RdsEffectiveLastGameCount = 0;
  RdsSaveData::LastTryCounts = {0.5f, 1};
  EXPECT_EQ(RdsManager::GetMoveCountForCurrentLevel(30, 25), 22) << "22.5 is rounded to the even neighbour";
}

TEST_F(LevelVariantsTest, AWinWithHelpCountsAsTheExpectedTriesOfTheLevelThatWasPlayed) {
  ASSERT_TRUE(Begin());
  RdsRemoteConfigs::RdsActive = true;
  RdsRemoteConfigs::RdsExpectedOverride = R"({"6": 7, "seven": 8, "7": 2.5, "8": 9})";
  ApplyRemoteValues();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("seven")));
  Do("debug level 7");
  ASSERT_TRUE(StartLevel());
  Board().IsSuperPowerUsed = true;
  Do("debug win");
  Do("debug start");
  ASSERT_TRUE(WaitForTurn());
  Game().OnLevelFailed(true);
  // The helped win counts as 2.5, the value of level 7, and not as the 9 of level 8, which is
  // current by then. The final 2 is the first try at level 8 and the loss.
  EXPECT_THAT(RdsSaveData::LastTryCounts, ElementsAre(1, 1, 1, 1, 1, 1, 1, 1, 2.5f, 2));
  const int adjusted = Current().RemainingMoveCount();
  RdsRemoteConfigs::RdsActive = false;
  // The level has to be created again, because its moves were set with the adjustment on.
  LevelManager::Instance()->CreateLevel();
  EXPECT_LT(adjusted, Current().RemainingMoveCount());
}

}  // namespace
