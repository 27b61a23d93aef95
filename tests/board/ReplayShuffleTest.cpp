// A replay must shuffle at the same moments as the recorded game did.
#include "board/level/Level.h"
#include "board/replay/ErrorReport.h"
#include "support/BoardTest.h"

namespace {

class ReplayShuffleTest : public BoardTest {
 protected:
  // The report and its switch are static, so they are reset here even when an assertion has ended
  // the test early.
  ~ReplayShuffleTest() override {
    ErrorReport::IsActiveTest = false;
    Report() = {};
  }

  static ErrorReport::Json& Report() { return ErrorReport::ErrorReportJson; }

  bool ReplayUntilShuffle() {
    ErrorReport::IsActiveTest = true;
    // The recorded cells have to be in the report before Shift sets the board going, because the
    // shuffle may read them as soon as it starts.
    Report().boardCellsSameColorForShuffle = {{{1, 0}, {2, 0}, {3, 0}}};
    Board().Shift();
    return World->RunUntil([] { return Board().BoardState == BoardState::Shuffle; }, 5);
  }
};

TEST_F(ReplayShuffleTest, APropellerThatTakesTheLastLinkIsFollowedByAShuffle) {
  // The only link of three is G at 0, 1 and 2. The propeller recorded for (0, 0) leaves just two
  // neighbouring Gs.
  Build({"GGGRG"});
  Report().propellerChangeInfos = {{0, 0, 0}};
  ASSERT_TRUE(ReplayUntilShuffle());
  EXPECT_EQ(PieceAt(0, 0).GetPieceType(), PieceType::Propeller);
}

TEST_F(ReplayShuffleTest, TheBoosterOfAContinueIsPlacedBeforeTheShuffle) {
  // No three equal pieces touch here, so a shuffle is due from the start and the bomb has to be in
  // place before it.
  Build({"RGGRG"}).SetRemainingMoveCount(0);
  Report().continueMoveCounts = {5};
  Report().setUp.boosters = {{.location = {0, 0}, .type = PieceType::Bomb, .continueCount = 1}};
  ASSERT_TRUE(ReplayUntilShuffle());
  ASSERT_TRUE(At(0, 0).IsPiece());
  EXPECT_EQ(PieceAt(0, 0).GetPieceType(), PieceType::Bomb);
}

}  // namespace
