/*
 * Tests the shuffle that runs when no link is left: pieces change places, are repainted if no
 * colour has enough of them, or one becomes a bomb if the board has no room for a link. Shuffle
 * starts it and lets the world run, since it is animated and reports its end through an action.
 * CanLink then searches the resulting board independently of the game's own code. The last tests
 * cover a shuffle that is cut short and one that is replayed.
 */
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardShuffleHelper.h"
#include "board/level/LevelManager.h"
#include "board/replay/ErrorReport.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/utils/Lists.h"
#include "support/BoardTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ShuffleTest : public BoardTest {
 protected:
  // Runs a shuffle to its end and returns how often it completed.
  int Shuffle(double atMost = 5) {
    // Reset for each run, so that the count belongs to this shuffle alone; a second completion
    // would show up as 2.
    _completed = 0;
    BoardShuffleHelper::ShuffleBoard(false, {}, Action<>(&Board(), [this] { ++_completed; }));
    World->Run(atMost);
    return _completed;
  }

  // The longest link of one colour, up to a few pieces.
  static std::size_t LongestLink(BoardCells& path, std::size_t enough) {
    std::size_t best = path.size();
    for (const auto& next : BoardUtils::GetNeighbours(*path.back())) {
      // Stops as soon as the wanted length is reached, because trying all paths grows quickly on a
      // board of one colour.
      if (best >= enough) break;
      if (!next->IsPiece() || !path.front()->Piece()->IsBasic || Game::Common::Contains(path, next) ||
          next->Piece()->GetPieceType() != path.front()->Piece()->GetPieceType())
        continue;
      path.push_back(next);
      best = std::max(best, LongestLink(path, enough));
      path.pop_back();
    }
    return best;
  }
  static bool CanLink(std::size_t length) {
    for (const auto& cell : BoardUtils::AllBoardCells) {
      BoardCells path{cell};
      // IsPiece has to be asked first, as LongestLink reads the piece of the starting cell without
      // checking.
      if (cell->IsPiece() && LongestLink(path, length) >= length) return true;
    }
    return false;
  }

  int _completed = 0;
};

// Sorting drops the positions, so two boards give the same string exactly when they hold the same
// letters equally often.
std::string Letters(const std::vector<std::string>& rows) {
  std::string letters;
  for (const std::string& row : rows) letters += row;
  std::sort(letters.begin(), letters.end());
  return letters;
}

TEST_F(ShuffleTest, ALinkIsPossibleAfterAShuffle) {
  for (const int length : {3, 4, 5})
    for (int seed = 0; seed < 10; ++seed) {
      Engine::Random().Seed(static_cast<std::uint64_t>(seed));
      RemoteConfigs::MinAcceptedBasicPieceLinkCount = length;
      Build({"GYGYGY", "RBRBRB", "GYbYGY", "RBR#RB"});
      const std::string before = Letters(Rows());
      ASSERT_EQ(Shuffle(), 1);
      EXPECT_TRUE(CanLink(static_cast<std::size_t>(length))) << length << " " << seed;
      // The colours suffice for each of these lengths, so pieces may only move, and the bomb has
      // to stay where it was.
      EXPECT_EQ(Letters(Rows()), before);
      EXPECT_EQ(Rows()[2][2], 'b');
      for (const auto& cell : BoardUtils::AllBoardCells) {
        // Cells and pieces must agree again after the moves: one occupant per cell, a link back
        // from the piece, and nothing left in motion.
        EXPECT_EQ(cell->OccupiedCount, 1);
        EXPECT_EQ(cell->Piece()->CurrentBoardCell, cell);
        EXPECT_TRUE(cell->IsStabilized());
      }
    }
}

TEST_F(ShuffleTest, OnlyTheMissingPiecesAreRepainted) {
  for (int seed = 0; seed < 10; ++seed) {
    Engine::Random().Seed(static_cast<std::uint64_t>(seed));
    // Two pieces of each of three colours allow no link of three. Repainting a single one is
    // enough and gives 3, 2 and 1; which colour gains is open.
    Build({"RBG", "GRB"});
    ASSERT_EQ(Shuffle(), 1);
    const std::string letters = Letters(Rows());
    EXPECT_THAT((std::vector<std::ptrdiff_t>{std::count(letters.begin(), letters.end(), 'R'),
                                             std::count(letters.begin(), letters.end(), 'G'),
                                             std::count(letters.begin(), letters.end(), 'B')}),
                testing::UnorderedElementsAre(3, 2, 1));
    EXPECT_TRUE(CanLink(3));
  }
}

TEST_F(ShuffleTest, PiecesOfTheGroupChangePlaces) {
  for (int seed = 0; seed < 20; ++seed) {
    Engine::Random().Seed(static_cast<std::uint64_t>(seed));
    Build({"RRR"});
    const std::vector<Ref<Piece>> before{PieceAt(0, 0), PieceAt(1, 0), PieceAt(2, 0)};
    ASSERT_EQ(Shuffle(), 1);
    // The row is one link already, so the colours cannot show whether anything happened. The
    // pieces are compared by identity, and none may keep its place.
    for (int x = 0; x < 3; ++x) EXPECT_NE(&PieceAt(x, 0), before[static_cast<std::size_t>(x)].Get()) << seed;
  }
}

TEST_F(ShuffleTest, WithoutRoomForALinkAPieceBecomesABomb) {
  Build({"R#G#B"});
  // Making the bomb takes a while, so the completion must not come within the first 0.5.
  EXPECT_EQ(Shuffle(0.5), 0);
  World->Run(1);
  EXPECT_EQ(_completed, 1);
  const std::string row = Rows()[0];
  EXPECT_EQ(std::count(row.begin(), row.end(), 'b'), 1);

  Build({"R#b#B"});  // what could help is there
  EXPECT_EQ(Shuffle(0), 1);
  EXPECT_THAT(Rows(), ElementsAre("R#b#B"));

  Build({"X#X"});
  // Boxes cannot be shuffled. The completion still comes at once, so that the game goes on, and an
  // error records what was on the board.
  EXPECT_EQ(Shuffle(0), 1);
  EXPECT_THAT(TakeErrors(), ElementsAre("Can't shuffle! Level id : -1 - Board : 3001 = 2 - "));
}

TEST_F(ShuffleTest, TheCompletionIsDroppedWhenTheLevelChanges) {
  Build({"RGB", "GBR"});
  EXPECT_EQ(Shuffle(0.3), 0);
  Engine::Tweens::Kill(LevelManager::LevelUniqueId, true);  // as the next level begins
  Build({"RGB", "GBR"});
  World->Run(3);
  // The late callback must neither count as completed nor move pieces on the board that has been
  // built in the meantime.
  EXPECT_EQ(_completed, 0);
  EXPECT_THAT(Rows(), ElementsAre("RGB", "GBR"));
}

TEST_F(ShuffleTest, ARecordedShuffleIsReplayed) {
  // Has to be on before the first shuffle, which fills the report that the second one reads.
  RemoteConfigs::IsReportingActive = true;
  const std::vector<std::string> rows{"GYGYGY", "RBRBRB", "GYGYGY"};
  Build(rows);
  ASSERT_EQ(Shuffle(), 1);
  const std::vector<std::string> after = Rows();

  ErrorReport::IsActiveTest = true;
  // Another seed, so that the same result can only come from the record and not from repeated
  // random numbers.
  Engine::Random().Seed(99);
  Build(rows);
  EXPECT_EQ(Shuffle(), 1);
  EXPECT_EQ(Rows(), after);
  // The replay uses up the recorded places, so none may be left over.
  EXPECT_THAT(ErrorReport::ErrorReportJson.pieceLocationForShuffle, IsEmpty());
  ErrorReport::IsActiveTest = false;
  ErrorReport::ErrorReportJson = {};
}

}  // namespace
