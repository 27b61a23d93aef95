#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "foundation/signals/BoardSignals.h"
#include "support/BoardAudit.h"
#include "support/BoardTest.h"

namespace {

using Lines = std::vector<std::string>;

class FallTest : public BoardTest {
 protected:
  BoardAudit Audit;

  // Without moves left nobody shuffles a board on which nothing can be linked.
  bool Fall() {
    LevelManager::Instance()->CurrentLevel()->SetRemainingMoveCount(0);
    return Settle();
  }
  static float HeightOf(const Piece& piece) { return piece.GetTransform().LocalPosition().y; }
  static int ReservationsOf(const Piece& piece) {
    int count = 0;
    for (const auto& column : Board().columnManagers)
      for (const auto& cell : column->BoardCells())
        if (cell->Cell == &piece) count += cell->OccupiedCount;
    return count;
  }
};

TEST_F(FallTest, WhereThingsComeToRest) {
  struct Case {
    const char* Name;
    Lines Before, After;
  };
  const Case cases[] = {
      {"into gaps", {"R.", "..", "GB", ".."}, {"..", "..", "R.", "GB"}},
      {"through a hole", {"R", "#", "."}, {".", "#", "R"}},
      {"not into a hole", {"R", "#", "#"}, {"R", "#", "#"}},
      {"onto a box", {"R", ".", "X", "."}, {".", "R", "X", "."}},
      {"a large one, as far as both columns let it", {"..", "W.", "..", "..", ".X"}, {"..", "..", "WW", "WW", ".X"}},
      {"a large one, not halfway into a hole", {"..", "W.", "#.", "..", "XX"}, {"WW", "WW", "#.", "..", "XX"}},
      {"a large one, past no box beside its hole", {"..", "W.", "#X", "..", ".."}, {"WW", "WW", "#X", "..", ".."}},
      {"things on a large one", {"RG", "..", "W.", "..", "XX"}, {"..", "RG", "WW", "WW", "XX"}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.Name);
    Build(c.Before);
    ASSERT_TRUE(Fall());
    EXPECT_EQ(Rows(), c.After);
  }
  EXPECT_GT(Audit.Count(), 0);
}

TEST_F(FallTest, ABirdLeavesWhenItHasComeDown) {
  Build({"b.", "..", "W.", "..", "..", "#X"});
  std::vector<int> counted;
  Tracked owner;
  Signals::Get<ItemExploded>().AddListener(&owner, [&](int id, int, DamageType, Vec3) { counted.push_back(id); });
  ASSERT_TRUE(Settle());
  EXPECT_EQ(Rows(), (Lines{"..", "..", "..", "..", "b.", "#X"}));
  EXPECT_EQ(counted, (std::vector<int>{static_cast<int>(PieceType::LargeBird)}));
}

TEST_F(FallTest, NewPiecesComeFromAboveUntilTheBoardIsFull) {
  Build({"...", "#.X", "...", "R.."}, {PieceType::Green});
  ASSERT_TRUE(Settle());
  EXPECT_EQ(Rows(), (Lines{"GGG", "#GX", "GG.", "RG."}));
  for (const auto& column : Board().columnManagers)
    for (int row = column->BoardCellCount(); row < column->BoardCellCount() + column->ExtraCellCount(); ++row)
      EXPECT_FALSE(column->GetBoardCell(row).Cell) << "left above the board";
}

TEST_F(FallTest, WithoutWeightsNothingFallsInAndTheBoardRests) {
  Build({"..", "R."});
  EXPECT_TRUE(Fall());
  EXPECT_EQ(Rows(), (Lines{"..", "R."}));
}

TEST_F(FallTest, PiecesKeepTheirDistanceWhileTheyFall) {
  Build({".", ".", ".", ".", ".", "."}, {PieceType::Green});
  Board().Shift();
  for (int frame = 0; frame < 120; ++frame) {
    World->Step(1.0f / 60);
    const Piece* below = nullptr;
    for (const auto& cell : Board().columnManagers[0]->BoardCells()) {
      const Piece* piece = cell->Piece();
      if (!piece) continue;
      EXPECT_EQ(ReservationsOf(*piece), 1) << frame;
      // A bounce brings them a little closer for a moment.
      if (below) {
        EXPECT_GT(HeightOf(*piece) - HeightOf(*below), 0.85f) << frame;
      }
      below = piece;
    }
  }
  EXPECT_EQ(Rows(), Lines(6, "G"));
}

// Pairs of teleport ends: what comes to rest on the entrance comes out in the other column and falls on.
TEST_F(FallTest, TeleportsFeedTheirColumns) {
  auto level = MakeLevel({"G.", "R.", "B.", ".."});
  const auto mark = [&](int x, int y, int id) {
    for (const auto& cell : level->boardCellMetas)
      if (cell->location == Vec2Int(x, y)) cell->navigationId = id, cell->navigationPairId = 1;
  };
  mark(0, 0, 4001);
  mark(1, 3, 4002);
  Build(level);
  ASSERT_TRUE(Fall());
  EXPECT_EQ(Rows(), (Lines{"..", ".G", ".R", ".B"}));
}

}  // namespace
