/*
 * Tests pairs of teleport cells: a piece that reaches the entrance comes out at the exit as soon
 * as there is room, and falls on from there. Boards are built from text with the pair written into
 * the level, then settled or stepped by hand. The tests cover who may pass, the speed and scale of
 * the piece, cells held by an action, and the moment at which a shuffle may start.
 */
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/items/NavigationMeta.h"
#include "board/level/LevelManager.h"
#include "support/BoardTest.h"

using testing::ElementsAre;

namespace {

class TeleportTest : public BoardTest {
 protected:
  Level& BuildWithTeleport(const std::vector<std::string>& rows, Vec2Int entrance, Vec2Int exit) {
    auto level = MakeLevel(rows);
    for (const auto& cell : level->boardCellMetas) {
      if (cell->location != entrance && cell->location != exit) continue;
      // Both cells get the same pair number, which links them. This has to happen before Build,
      // which reads the level.
      cell->navigationId =
          static_cast<int>(cell->location == exit ? NavigationType::TeleportOut : NavigationType::TeleportIn);
      cell->navigationPairId = 1;
    }
    return Build(level);
  }
};

TEST_F(TeleportTest, OnlyEligiblePiecesTeleport) {
  using Lines = std::vector<std::string>;
  const struct {
    const char* Name;
    Lines Before;
    Vec2Int Exit;
    Lines After;
  } cases[] = {
      {"all that comes down", {"G.", "R.", "B.", ".."}, {1, 3}, {"..", ".G", ".R", ".B"}},
      {"what stands there from the start", {"..", "G."}, {1, 1}, {"..", ".G"}},
      {"as many as find room", {"B.", "R.", "GX"}, {1, 2}, {".R", ".G", "BX"}},
      {"nobody, while one from above takes the exit", {".R", "G."}, {1, 0}, {"..", "GR"}},
      {"after one from above has passed the exit", {".R", "..", "G."}, {1, 1}, {"..", ".G", ".R"}},
      {"a bird, which leaves on the other side", {"w.", "..", ".X"}, {1, 2}, {"..", ".w", ".X"}},
      {"a large one", {"....", "W...", "..XX"}, {2, 1}, {"..WW", "..WW", "..XX"}},
      {"no large one that would stand in a hole", {"....", "W..#", "..XX"}, {2, 1}, {"....", "WW.#", "WWXX"}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.Name);
    BuildWithTeleport(c.Before, {0, 0}, c.Exit).SetRemainingMoveCount(0);  // prevents a shuffle
    ASSERT_TRUE(Settle());
    EXPECT_EQ(Rows(), c.After);
  }
}

TEST_F(TeleportTest, APieceComesOutAtSpeed) {
  BuildWithTeleport({".R", "..", "G."}, {0, 0}, {1, 2});
  const Transform& place = PieceAt(0, 0).GetTransform();
  Remove(1, 2);
  const float start = place.LocalPosition().y;
  // The piece is already at the exit, without time having passed, so the removal alone triggers
  // the teleport.
  EXPECT_EQ(start, BoardUtils::GetWorldPositionFromLocation({1, 2}).y);
  World->Step(0.01f);
  // The distance grows with the square of the time. A step of 0.01 from rest would give 0.01
  // squared; the expected 0.16 means a head start of 0.15.
  EXPECT_NEAR(start - place.LocalPosition().y, 0.16f * 0.16f * BoardSettings::PieceMoveSpeed, 1e-4);
}

TEST_F(TeleportTest, APieceThatIsPulledOutOfItsFallLosesItsStretch) {
  BuildWithTeleport({"G.", "..", ".R"}, {0, 0}, {1, 0}).SetRemainingMoveCount(0);
  const Piece& falling = PieceAt(0, 2);
  Board().Shift();
  while (falling.Location.y > 0) World->Step(0.01f);
  // The location reaches the entrance before the piece has come to rest, so the exit is freed
  // while it is still stretched by its fall.
  Remove(1, 0);
  ASSERT_EQ(falling.Location, Vec2Int(1, 0));
  EXPECT_EQ(falling.GetTransform().LocalScale(), Vec3(1, 1, 1));
}

TEST_F(TeleportTest, APieceStaysWhileAnActionHoldsItsCell) {
  BuildWithTeleport({"GR"}, {0, 0}, {1, 0}).SetRemainingMoveCount(0);
  At(0, 0).OccupyBoardCell(1);
  Remove(1, 0);
  EXPECT_THAT(Rows(), ElementsAre("G."));
  // Has to name the same number as the reservation above. Until then the free exit does not pull
  // the piece away.
  At(0, 0).FreeBoardCellForTurn(1);
  ASSERT_TRUE(Settle());
  EXPECT_THAT(Rows(), ElementsAre(".G"));
}

// The teleported piece leaves the board at rest without a possible link, but the action that freed the exit is still
// running.
TEST_F(TeleportTest, FreeingAnExitStartsNoShuffle) {
  for (const bool shiftsAfterwards : {true, false}) {
    // The moves are kept here, unlike in the tests above, because a shuffle is wanted in the end.
    // Four different colours leave no link.
    BuildWithTeleport({"GRBY"}, {0, 0}, {1, 0});
    Remove(1, 0);
    EXPECT_THAT(Rows(), ElementsAre(".GBY"));
    EXPECT_EQ(Board().BoardState, BoardState::Shifting);
    // The shuffle may start through an explicit shift or through the next step of time; both ways
    // must lead to it.
    if (shiftsAfterwards)
      Board().Shift();
    else
      World->Step(0.01f);
    EXPECT_EQ(Board().BoardState, BoardState::Shuffle);
    // Gives the shuffle time to run before the next round builds a new board.
    World->Run(2);
  }
}

}  // namespace
