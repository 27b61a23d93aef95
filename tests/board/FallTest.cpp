/*
 * Small boards are built from rows of text, the pieces fall, and the resulting rows, signals or
 * heights are compared with what the rules of falling demand. Rows are written from the top down,
 * while cells are addressed by column and then by row, with row 0 at the bottom. The piece types
 * passed to Build are those that may be refilled from above; without them, empty cells stay empty.
 * Most tests let the whole board settle, but some move pieces by small steps of time to examine
 * speed, distance or order.
 */
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/level/LevelManager.h"
#include "engine/base/Random.h"
#include "foundation/signals/BoardSignals.h"
#include "support/BoardTest.h"

namespace {

using Lines = std::vector<std::string>;

class FallTest : public BoardTest {
 protected:
  // With no moves left, a board without a possible link is not shuffled.
  bool Fall() {
    LevelManager::Instance()->CurrentLevel()->SetRemainingMoveCount(0);
    return Settle();
  }
  static float HeightOf(const Piece& piece) { return piece.GetTransform().LocalPosition().y; }
  // Adds up OccupiedCount over all cells that refer to the piece, so holding two cells at once, or
  // one cell twice, gives 2.
  static int ReservationsOf(const Piece& piece) {
    int count = 0;
    for (const auto& column : Board().columnManagers)
      for (const auto& cell : column->BoardCells())
        if (cell->Cell == &piece) count += cell->OccupiedCount;
    return count;
  }
};

TEST_F(FallTest, PiecesLandInTheLowestReachableCell) {
  struct Case {
    const char* Name;
    Lines Before, After;
  };
  // A # is a hole, an X is a box, and a W marks the lower left cell of a large piece, which the
  // result shows with all four cells. A large piece stops as soon as one of its two columns is
  // blocked, even if the other is free further down.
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
}

// An obstacle can appear under a piece that falls through a hole.
TEST_F(FallTest, APieceThatCannotFallOnDoesNotStayInAHole) {
  Build({"R", "#", "X"}, {PieceType::Yellow});
  PieceAt(0, 2).PlaceToBoardCell(At(0, 1));
  ASSERT_TRUE(Fall());
  // Only yellow can be refilled, so the Y shows that the red piece was removed, not moved back up.
  EXPECT_EQ(Rows(), (Lines{"Y", "#", "X"}));
  EXPECT_FALSE(At(0, 1).Cell);
}

TEST_F(FallTest, ABirdLeavesWhenItReachesTheBottom) {
  // The large bird comes to rest on the box in the right column. In the left one it is then in the
  // lowest cell, as only a hole lies beneath, and that is enough for it to leave.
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
  // The left column fills through its hole, while the cells under the box on the right stay empty.
  EXPECT_EQ(Rows(), (Lines{"GGG", "#GX", "GG.", "RG."}));
  // New pieces start in extra cells, whose rows follow those of the visible board.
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
    // The cells are visited from the bottom up and empty ones are skipped, so this is the nearest
    // piece beneath the current one.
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

TEST_F(FallTest, FallsBeginBottomUpFromTheRightAndEndFromTheLeft) {
  Build({"GY", "RB", ".."});
  std::vector<PieceType> begun, landed;
  Tracked owner;
  Signals::Get<PieceStateChanged>().AddListener(&owner, [&](const Ref<Piece>& piece) {
    if (piece->PieceState == PieceState::Moving) begun.push_back(piece->GetPieceType());
    // Row 0 only, so the yellow and green pieces, which come to rest one row higher, are not
    // recorded.
    if (piece->PieceState == PieceState::Stationary && piece->Location.y == 0) landed.push_back(piece->GetPieceType());
  });
  int columnsAtRest = 0;
  Signals::Get<ColumnStabilized>().AddListener(&owner, [&] { ++columnsAtRest; });
  ASSERT_TRUE(Fall());
  using enum PieceType;
  // The lower row starts first and, within a row, the right column: blue before red, then yellow
  // before green.
  EXPECT_EQ(begun, (std::vector{Blue, Red, Yellow, Green}));
  EXPECT_EQ(landed, (std::vector{Red, Blue}));
  EXPECT_EQ(columnsAtRest, 2);
}

TEST_F(FallTest, TheRightColumnIsRefilledFirst) {
  Build({".."}, {PieceType::Green, PieceType::Red});
  // The first draw, 0.1, selects green and the second, 0.9, red. Green ends up on the right, so
  // that column drew first.
  Engine::Random().Replay({0.1, 0.9});
  ASSERT_TRUE(Fall());
  EXPECT_EQ(Rows(), Lines{"RG"});
}

TEST_F(FallTest, APieceFromFarAboveHasAHeadStart) {
  for (const auto& [row, headStart] : {std::pair(4, 0.0f), std::pair(5, 0.15f)}) {
    Build({".", ".", "."}, {PieceType::Green});
    Board().columnManagers[0]->SpawnPieceToBoardCell(row);
    Piece& piece = PieceAt(0, row);
    // The fall is uniformly accelerated, and a head start counts as time already spent falling.
    // From row 5, a step of 0.01 s covers 0.16 * 0.16 times the speed constant, not 0.01 * 0.01.
    const float start = HeightOf(piece), time = headStart + 0.01f;
    piece.MoveToLocation(At(0, 0), 0);
    piece.MoveUpdate(0.01f);
    EXPECT_NEAR(start - HeightOf(piece), time * time * BoardSettings::PieceMoveSpeed, 1e-4) << row;
  }
}

TEST_F(FallTest, APieceThatCatchesUpBeginsAgainFromRest) {
  Build({"R", ".", "G", ".", "."});
  Piece &upper = PieceAt(0, 4), &lower = PieceAt(0, 2);
  Board().Shift();
  // Only the upper one is moved on, until it is too near.
  float height = 0;
  do {
    height = HeightOf(upper);
    upper.MoveUpdate(0.001f);
    // No board update runs here, so the piece's cell has to be kept in step with its height by
    // hand.
    upper.PlaceToBoardCell(*BoardUtils::TryGetBoardCellFromWorldPosition(upper.GetTransform().LocalPosition()));
  } while (HeightOf(upper) < height);
  // The loop ended because the upper piece no longer moved down, which happens at a distance of
  // about 1.1.
  EXPECT_NEAR(height - HeightOf(lower), 1.1f, 0.011f);

  // The lower piece goes first to make room; otherwise the upper one would still be held back. The
  // distance then expected is that of a fall from rest, without the speed gained earlier.
  lower.MoveUpdate(0.1f);
  upper.MoveUpdate(0.05f);
  EXPECT_NEAR(height - HeightOf(upper), 0.05f * 0.05f * BoardSettings::PieceMoveSpeed, 1e-4);
}

TEST_F(FallTest, ALargePieceFromAboveComesDownWithTheNextColumn) {
  auto level = MakeLevel({"..", "..", "XX"}, {PieceType::Green});
  level->columnRules[0].useDefault = false;
  level->columnRules[0].pieceWeights = {{static_cast<int>(PieceType::LargeBird), 1}};
  Build(level);
  ASSERT_TRUE(Fall());
  // The left column may only receive large birds, which need both columns. The right one has
  // already filled with green, so the left stays empty until the two green pieces are removed.
  EXPECT_EQ(Rows(), (Lines{".G", ".G", "XX"}));
  Remove(1, 1);
  Remove(1, 2);
  // Puts the board back into a state from which a second fall can begin.
  Board().IsShuffleRequested = false;
  Board().ChangeBoardState(BoardState::UserControl);
  ASSERT_TRUE(Fall());
  EXPECT_EQ(Rows(), (Lines{"WW", "WW", "XX"}));
}

TEST_F(FallTest, ABirdOfThePreviousLevelDoesNotAffectTheNext) {
  Build({"w", "."});
  Board().Shift();
  // Stops while the bird waits at the bottom, so that the next board is built before it has left.
  ASSERT_TRUE(World->RunUntil([] { return Board().Settling.NumberOfWaitingMissionPieceAtBottom == 1; }, 1));
  Build({"R", ".", "G"});  // the same object is now another piece
  // Nothing starts a fall on the new board, so its rows can change only if the old bird's
  // departure still takes effect.
  World->Run(5);
  EXPECT_EQ(Rows(), (Lines{"R", ".", "G"}));
  EXPECT_EQ(Board().Settling.NumberOfWaitingMissionPieceAtBottom, 0);
}

}  // namespace
