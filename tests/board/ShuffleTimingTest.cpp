// A shuffle takes all basic pieces out of their cells, so nothing may fall while it runs.
#include "ObstacleTest.h"

namespace {

using ShuffleTimingTest = ObstacleTest;

// Nothing falls here, so the board could settle inside the hit on the link's last piece.
TEST_F(ShuffleTimingTest, TheShuffleWaitsUntilALinkHasHitItsNeighbours) {
  Start({"G G G R B Y"});
  for (int x = 0; x < 3; ++x) {
    PieceAt(x, 0).UpdatePieceState(PieceState::Linking);
    BoardLinkController::LinkStack.emplace_back(PieceAt(x, 0));
  }
  Board().FinishLink();
  ASSERT_TRUE(World->RunUntil([] { return Board().BoardState == BoardState::Shuffle; }, 5));
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

// An oven without a mission retires soon after the level has started.
TEST_F(ShuffleTimingTest, CellsThatAnObstacleLeavesDuringAShuffleAreFilledAfterIt) {
  Start({"R B Y", "ODCT OS OS"});
  Signals::Get<LevelMissionUpdate>().Dispatch(LevelManager::Instance()->CurrentLevel()->missions[0].get(), false);
  Board().Settling.ForceShuffleInUserControl();
  ASSERT_TRUE(World->RunUntil([] { return At(0, 0).CellIsNull(); }, 5));
  ASSERT_EQ(Board().BoardState, BoardState::Shuffle);
  World->Run(3);
  EXPECT_TRUE(At(0, 0).IsPiece());
}

}  // namespace
