#include "app/config/RemoteConfigs.h"
#include "app/save/GlobalSaveData.h"
#include "board/pieces/Piece.h"
#include "engine/base/Random.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "support/PlayTest.h"

using testing::ElementsAre;

namespace {

class PlayLevelsTest : public PlayTest {
 protected:
  // Three greens in each row, and blue for ever after.
  static LevelJson Small(const std::string& missions, int moves) {
    LevelJson json;
    json.id = "T";
    json.boardSize = "4,4";
    json.maxMoveCount = moves;
    json.boardCellMetas = "!G,G,G,R,R,B,B,Y,G,G,G,R,Y,R,Y,B";
    json.missions = missions;
    json.defaultPieceWeights = "P:1,Y:1,B:1,R:1";
    json.columnRules = "1,1,1,1";
    return json;
  }
};

TEST_F(PlayLevelsTest, TheSameSeedPlaysTheSameLevel) {
  BoardAudit audit;
  for (const char* level : {"DL2", "DL9", "DL13"}) {
    SCOPED_TRACE(level);
    std::vector<std::string> stories;
    for (const std::uint64_t seed : {5, 6, 5}) {
      Start(level, seed);
      const BoardState end = Player->Play();
      EXPECT_TRUE(end == BoardState::GameSuccess || end == BoardState::OutOfMove) << static_cast<int>(end);
      stories.push_back(std::exchange(Player->Story, {}));
    }
    EXPECT_EQ(stories[0], stories[2]);
    EXPECT_NE(stories[0], stories[1]);
  }
  EXPECT_GT(audit.Count(), 100);
}

TEST_F(PlayLevelsTest, TheLastMoveWinsWhenItCompletesTheLastMission) {
  std::vector<int> ends;
  struct Listener : Tracked {
  } listener;
  Signals::Get<LevelFinished>().AddListener(&listener, [&ends](bool isWon) { ends.push_back(isWon); });
  const struct {
    const char* Missions;
    BoardState End;
  } cases[] = {{"3_G", BoardState::GameSuccess}, {"4_G", BoardState::OutOfMove}};
  for (const auto& [missions, end] : cases) {
    SCOPED_TRACE(missions);
    ends.clear();
    const Level& level = Start(Small(missions, 1));
    ASSERT_TRUE(Wait());
    Player->Draw({{0, 0}, {1, 0}, {2, 0}});
    EXPECT_EQ(level.RemainingMoveCount(), 0);
    EXPECT_TRUE(WaitFor(end));
    EXPECT_EQ(ends.size(), end == BoardState::GameSuccess ? 1u : 0u);
  }
}

TEST_F(PlayLevelsTest, LeftMovesBecomeSpecialPiecesThatAllGoOff) {
  std::vector<PieceType> fired;
  struct Listener : Tracked {
  } listener;
  Signals::Get<SpecialPieceExplodedInMissionCompletedConversionState>().AddListener(
      &listener, [&fired](int, PieceType type, Vec3) { fired.push_back(type); });
  const Level& level = Start(Small("3_G", 6));
  ASSERT_TRUE(Wait());
  Player->Draw({{0, 0}, {1, 0}, {2, 0}});
  ASSERT_TRUE(WaitFor(BoardState::MissionCompleted));
  EXPECT_EQ(Board().MoveLeftCountOnMissionCompleted, 5);
  EXPECT_GT(LevelManager::LastWonLevelGoldGain(), LevelManager::Instance()->GetDefaultGoldGainOnLevel());
  ASSERT_TRUE(WaitFor(BoardState::MissionCompletedPieceConversion));
  ASSERT_TRUE(WaitFor(BoardState::GameSuccess));
  World->Run(1);
  EXPECT_EQ(fired.size(), 5u);
  EXPECT_EQ(level.RemainingMoveCount(), 0);
}

TEST_F(PlayLevelsTest, ATapEndsTheCelebration) {
  GlobalSaveData::_level = 3;
  int asked = 0;
  struct Listener : Tracked {
  } listener;
  Signals::Get<BoardManagerRequestTapToSkipPanel>().AddListener(&listener, [&asked] { ++asked; });
  Start(Small("3_G", 6));
  ASSERT_TRUE(Wait());
  Player->Draw({{0, 0}, {1, 0}, {2, 0}});
  ASSERT_TRUE(WaitFor(BoardState::MissionCompleted));
  Player->Tap({0, 0});
  EXPECT_EQ(Board().BoardState, BoardState::MissionCompleted);  // not before it has begun
  World->Run(1.2);
  EXPECT_EQ(asked, 1);
  Player->Tap({0, 0});
  EXPECT_EQ(Board().BoardState, BoardState::GameSuccess);
  EXPECT_TRUE(Board().IsSkipActionTaken);
  World->Run(10);
  EXPECT_EQ(asked, 1);
  EXPECT_EQ(LevelManager::Instance()->CurrentLevel()->RemainingMoveCount(), 5);
}

TEST_F(PlayLevelsTest, ABoardOnWhichNothingCanBeLinkedIsShuffled) {
  LevelJson json = Small("9_G", 5);
  json.boardCellMetas = "!G,B,G,B,R,Y,R,Y,G,B,G,B,R,Y,R,Y";
  std::vector<BoardState> states;
  struct Listener : Tracked {
  } listener;
  Signals::Get<BoardStateChanged>().AddListener(&listener,
                                                [&states](BoardState, BoardState to) { states.push_back(to); });
  Start(json);
  ASSERT_TRUE(World->RunUntil(
      [&states] { return !states.empty() && states.back() == BoardState::UserControl && states.size() > 2; }, 10));
  EXPECT_THAT(states, ElementsAre(BoardState::NotInBoardPlay, BoardState::UserControl, BoardState::Shuffle,
                                  BoardState::UserControl));
  EXPECT_GE(AutoPlayer::FindLongestLink().size(), 3u);
}

TEST_F(PlayLevelsTest, BoostersWaitForRoomUntilTheFirstMoveHasSettled) {
  for (BoosterData* booster :
       {&GlobalSaveData::RocketBooster, &GlobalSaveData::BombBooster, &GlobalSaveData::ColorBlasterBooster}) {
    booster->isUnlocked = booster->isSelected = true;
    booster->boosterCount = 2;
  }
  const auto specials = [] {
    std::vector<PieceType> types;
    for (const auto& cell : BoardUtils::AllBoardCells)
      if (const Piece* piece = cell->Piece(); piece && piece->IsSpecial) types.push_back(piece->GetPieceType());
    return types;
  };
  LevelJson json = Small("9_P", 5);
  Start(json);
  ASSERT_TRUE(Wait());
  EXPECT_EQ(specials().size(), 3u);

  // Only two cells may take one; whatever falls in later counts as well.
  json.nonBoosterAndWinStreakPlaceableCells = "0-0,1-0,2-0,3-0,0-1,1-1,2-1,3-1,0-2,1-2,2-2,3-2,0-3,1-3";
  Start(json);
  ASSERT_TRUE(Wait());
  EXPECT_TRUE(specials().empty());
  Player->Draw({{0, 0}, {1, 0}, {2, 0}});
  ASSERT_TRUE(Wait());
  EXPECT_EQ(specials().size(), 2u);
  EXPECT_EQ(GlobalSaveData::RocketBooster.boosterCount, 1);  // the first one found no room
  EXPECT_EQ(GlobalSaveData::BombBooster.boosterCount, 0);
  EXPECT_EQ(GlobalSaveData::ColorBlasterBooster.boosterCount, 0);
}

}  // namespace
