/*
 * Plays turns on small boards and checks where invaders spread, when they hold back and how the
 * mission counts them. A turn is either a hit on chosen cells or Pass, which hits nothing and so
 * lets an invader spread. Afterwards Invaders reads the places from the board, to be compared with
 * the mission's count.
 */
#include "ObstacleTest.h"
#include "board/obstacles/invader/InvaderController.h"
#include "board/replay/ErrorReport.h"

namespace {

class InvaderTest : public ObstacleTest {
 protected:
  // A turn that damages nothing: the top right cell of each board holds a statue, which refuses link damage.
  void Pass() { Play({Board().CurrentBoardSize - Vec2Int(1, 1)}, DamageType::Link); }

  static std::vector<Vec2Int> Invaders() {
    // Works on a copy, so erasing leaves the board as it is. A caged invader is not found, since
    // the item of its cell is the cage.
    BoardCells cells = BoardUtils::AllBoardCells;
    std::erase_if(cells, [](const auto& cell) {
      return !cell->Cell || cell->Cell->ItemId() != static_cast<int>(ObstacleType::Invader);
    });
    return Places(cells);
  }
};

TEST_F(InvaderTest, TheLowestInvaderTakesItsLowestFreeNeighbour) {
  const struct {
    std::vector<std::string> Rows;
    std::vector<Vec2Int> Expected;
  } cases[] = {
      {{"G OI G OS", "G G G RH"}, {{1, 1}, {1, 0}}},
      {{"G OI G OS", "G OB G RH"}, {{0, 1}, {1, 1}}},
      {{"RH OI N OS", "OB OB OB OB"}, {{1, 1}, {2, 1}}},
      {{"OI G G OS", "G G OI RH"}, {{0, 1}, {1, 0}, {2, 0}}},
      {{"G OB OB OB OS", "OI OB OI G RH"}, {{0, 0}, {2, 0}, {3, 0}}},  // the one whose targets lie lower
      {{"G G OI OS", "OI_SC G OB RH"}, {{1, 1}, {2, 1}, {0, 0}}},
      {{"RH OB OS", "OI Ba ."}, {{0, 0}}},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(testing::PrintToString(each.Rows));
    Start(each.Rows, "1_OI");
    Pass();
    // In the first case (1,1) has three free neighbours and takes (1,0), the lowest. In the second
    // a box fills that cell, so the left one, (0,1), is taken before the right one.
    EXPECT_EQ(Invaders(), each.Expected);
    EXPECT_EQ(MissionCount(), std::ssize(each.Expected));
  }
}

TEST_F(InvaderTest, NoneSpreadsInATurnInWhichOneWasHitAndAWoundedOneStillCounts) {
  Start({"G G G OS", "OI%2 G OI RH"}, "1_OI");
  EXPECT_EQ(Game::InvaderController::GetInitialInvaderCount(), 2);
  Play({{0, 0}});
  EXPECT_EQ(Invaders().size(), 2u);
  Play({{2, 0}});
  Pass();
  // The wounded invader has not spread even after a turn without a hit.
  EXPECT_EQ(Invaders(), (std::vector<Vec2Int>{{0, 0}}));
  EXPECT_EQ(MissionCount(), 1);
}

TEST_F(InvaderTest, TwoOverlappingTurnsThatHitOneInvaderBothCountAsHits) {
  Start({"OS OS RV OI G", ". . OS . OS", "RH OS OI%2 OS OS"}, "1_OI");
  // Both links finish before the board settles. The rockets cross at (2,0), whose invader has
  // health 2 and needs both hits. The one at (3,2) has a free neighbour but must not spread after
  // either turn.
  for (Piece* rocket : {&PieceAt(0, 0), &PieceAt(2, 2)}) {
    BoardLinkController::LinkStack.emplace_back(rocket);
    Board().FinishLink();
  }
  ASSERT_TRUE(WaitUntilSettled());
  EXPECT_EQ(Invaders(), (std::vector<Vec2Int>{{3, 2}}));
}

TEST_F(InvaderTest, ACagedInvaderCountsAndSpreadsOnceItIsFree) {
  Start({R"(OCa@{"pieceType":3007}%1 G RH OS)"}, "5_OI");
  // The count comes from the board, not from the 5 in the mission.
  EXPECT_EQ(MissionCount(), 1);
  Pass();
  EXPECT_TRUE(Invaders().empty());
  Play({{0, 0}});
  // Only the cage was hit, so the freed invader spreads in the same turn.
  EXPECT_EQ(Invaders().size(), 2u);
  EXPECT_EQ(MissionCount(), 2);
}

TEST_F(InvaderTest, ANewInvaderIsHiddenUntilItsTakeOverEndsOrItIsDestroyed) {
  Start({"OI G G RH OS"}, "1_OI");
  Pass();
  const Cell& first = *At(1, 0).Cell;
  EXPECT_FALSE(first.visualSpriteRenderer->IsEnabled());
  EXPECT_FALSE(At(1, 0).IsBoardCellLinkable);
  World->Run(1.7);
  EXPECT_TRUE(first.visualSpriteRenderer->IsEnabled());

  Pass();
  World->Run(0.3);
  EXPECT_TRUE(first.visualSpriteRenderer->material);
  // Destroys the new invader in the middle of the take-over. The one it came from must then get
  // back its plain material and its scale.
  Play({{2, 0}});
  EXPECT_TRUE(At(2, 0).IsBoardCellLinkable);
  EXPECT_FALSE(first.visualSpriteRenderer->material);
  EXPECT_EQ(first.GetVisualSpriteTransform().LocalScale().x, 1);
  EXPECT_EQ(MissionCount(), 2);
}

TEST_F(InvaderTest, AReplayTakesTheRecordedTargetWithoutAnimation) {
  Start({"G OI G RH OS"}, "1_OI");
  ErrorReport::IsActiveTest = true;
  // Without the record the left neighbour, (0,0), would be taken.
  ErrorReport::ErrorReportJson.invaderTargetBoardCells = {{2, 0}};
  Pass();
  ErrorReport::IsActiveTest = false;
  EXPECT_EQ(Invaders(), (std::vector<Vec2Int>{{1, 0}, {2, 0}}));
  EXPECT_TRUE(At(2, 0).Cell->visualSpriteRenderer->IsEnabled());
}

}  // namespace
