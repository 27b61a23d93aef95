#include "app/save/GlobalSaveData.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/pool/PoolManager.h"
#include "board/specials/SpecialPieceManager.h"
#include "support/PlayTest.h"

namespace {

class SpecialsLevelTest : public PlayTest {
 protected:
  static LevelJson Small() {
    LevelJson json;
    json.id = "T";
    json.boardSize = "4,4";
    json.maxMoveCount = 8;
    json.boardCellMetas = "!G,G,G,R,R,B,B,Y,G,G,G,R,Y,R,Y,B";
    json.missions = "3_G";
    json.defaultPieceWeights = "P:1,Y:1,B:1,R:1";
    json.columnRules = "1,1,1,1";
    return json;
  }
  static void FireInPlaceOf(std::size_t which, PieceType type) {
    Piece& piece = *BoardUtils::GetAllBasicPieceBoardCellsWithoutAnyHidingShield().at(which)->Piece();
    piece.ChangePieceType(type, false, true);
    SpecialPieceManager::Activate(piece, false, true, 7, -1);
  }
};

TEST_F(SpecialsLevelTest, ANewLevelEndsWhatIsUnderWay) {
  for (const double moment : {0.05, 0.5, 1.3, 1.7}) {
    SCOPED_TRACE(moment);
    Start("DL7");
    ASSERT_TRUE(Wait());
    FireInPlaceOf(20, PieceType::RainbowBlaster);
    FireInPlaceOf(10, PieceType::RocketVertical);
    FireInPlaceOf(0, PieceType::Bomb);
    World->Run(moment);
  }
  Start("DL7");
  ASSERT_TRUE(Wait());
  World->Run(3);
  EXPECT_FALSE(PoolManager::IsAnyRocketActive());
  EXPECT_TRUE(BoardUtils::GetAllSpecialPiecesInBoard().empty());
}

TEST_F(SpecialsLevelTest, ASkipInTheMiddleOfTheFiringPaysInFull) {
  GlobalSaveData::_level = 3;
  for (const double moment : {0.5, 1.5, 2.0, 2.3}) {
    SCOPED_TRACE(moment);
    Start(Small());
    ASSERT_TRUE(Wait());
    Player->Draw({{0, 0}, {1, 0}, {2, 0}});
    ASSERT_TRUE(WaitFor(BoardState::MissionCompletedPieceConversion));
    const int gold = LevelManager::LastWonLevelGoldGain();
    World->Run(moment);
    ASSERT_EQ(Board().BoardState, BoardState::MissionCompletedPieceConversion);
    Player->Tap({0, 0});
    EXPECT_EQ(Board().BoardState, BoardState::GameSuccess);
    World->Run(4);
    EXPECT_EQ(LevelManager::LastWonLevelGoldGain(), gold);
    EXPECT_EQ(Board().BoardState, BoardState::GameSuccess);
  }
}

}  // namespace
