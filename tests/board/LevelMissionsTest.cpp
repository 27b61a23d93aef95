/*
 * Plays boards of three by three cells to see how missions end a level, bring a missing piece and
 * share pieces with a curtain. Small supplies the record, Start loads it, and links are drawn only
 * after Wait succeeds.
 */
#include "board/grid/BoardGeometry.h"
#include "board/items/PieceMeta.h"
#include "support/PlayTest.h"

namespace {

class LevelMissionsTest : public PlayTest {
 protected:
  // Three greens in the lowest row, and three reds above them.
  static LevelJson Small(const std::string& missions, const std::string& topRow = "B,Y,B") {
    LevelJson json;
    json.id = "T";
    json.boardSize = "3,3";
    json.maxMoveCount = 5;
    json.boardCellMetas = "!3/G,3/R," + topRow;
    json.missions = missions;
    json.defaultPieceWeights = "B:1";
    json.columnRules = "1,1,1";
    return json;
  }
};

TEST_F(LevelMissionsTest, ALevelThatIsHeldBackIsWonWhenTheHoldEnds) {
  Start(Small("3_G"));
  ASSERT_TRUE(Wait());
  // The hold must be taken before the link is drawn, since that link alone completes the mission.
  LevelManager::Instance()->IncreaseMissionCompleteBlockRequestCount();
  Player->Draw({{0, 0}, {1, 0}, {2, 0}});
  World->Run(5);
  EXPECT_EQ(Board().BoardState, BoardState::Shifting);
  LevelManager::Instance()->DecreaseMissionCompleteBlockRequestCount();
  EXPECT_TRUE(WaitFor(BoardState::MissionCompleted, 1));
}

TEST_F(LevelMissionsTest, AMissionPieceThatTheBoardLacksComesNext) {
  LevelJson json = Small("2_SB");
  // By weight alone this piece would come about once in a million draws, so getting it shows that
  // the mission forces it. A single one on the board is enough to return to the weights.
  json.defaultPieceWeights = "B:1000000,SB:1";
  Start(json);
  int health = 0;
  EXPECT_EQ(LevelManager::Instance()->GetNextPieceMeta(0, health)->ItemId(), static_cast<int>(PieceType::Vase));

  json.boardCellMetas = "8/G,SB";
  Start(json);
  EXPECT_EQ(LevelManager::Instance()->GetNextPieceMeta(0, health)->ItemId(), static_cast<int>(PieceType::Blue));
}

TEST_F(LevelMissionsTest, PiecesThatNoMissionNeedsOpenACurtain) {
  const std::string curtain = R"(B_Scu@{"width":3,"height":1,"missionTargetId":1001,"missionTargetCount":3},Y,B)";
  // The greens go to the curtain when the mission wants reds, but to the mission when it wants
  // greens. Nine is out of reach for one link.
  for (const auto& [missions, isOpened] : {std::pair{"9_R", true}, {"9_G", false}}) {
    SCOPED_TRACE(missions);
    Start(Small(missions, curtain));
    ASSERT_TRUE(Wait());
    Player->Draw({{0, 0}, {1, 0}, {2, 0}});
    World->Run(5);
    EXPECT_EQ(BoardUtils::TryGetBoardCellFromLocation({2, 2})->IsShielded(), !isOpened);
  }
}

}  // namespace
