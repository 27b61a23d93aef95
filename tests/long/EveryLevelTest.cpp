#include "app/debug/autoplay/LevelTrials.h"
#include "board/grid/BoardGeometry.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "support/PlayTest.h"

namespace {

constexpr int LevelsPerTest = 130;

// Plays each shipped level once by touch, with the board audit on.
class EveryLevelTest : public PlayTest, public testing::WithParamInterface<int> {};

TEST_P(EveryLevelTest, StartsFullAndIsPlayedToItsEnd) {
  TutorialSaveData::IsPropellerTutorialCompleted = true;
  Player->Strategy = Strategies::ForTheMissions(LevelTrials::PractisedSight);
  const int audits = BoardAudit::Count();
  int won = 0;
  for (int number = GetParam(); number < GetParam() + LevelsPerTest; ++number) {
    SCOPED_TRACE(Format("DL{}", number));
    Start(Format("DL{}", number), static_cast<std::uint64_t>(number));
    for (const auto& cell : BoardUtils::AllBoardCells) EXPECT_EQ(cell->IsActive(), static_cast<bool>(cell->Cell));
    const BoardState end = Player->Play();
    EXPECT_TRUE(end == BoardState::GameSuccess || end == BoardState::OutOfMove) << static_cast<int>(end);
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    won += end == BoardState::GameSuccess;
  }
  EXPECT_GT(BoardAudit::Count(), audits);
  // The tuning aims at about two in three. A change of the rules that moves it this far needs a new tuning.
  EXPECT_GT(won, LevelsPerTest / 2);
  EXPECT_LT(won, LevelsPerTest * 85 / 100);
}

INSTANTIATE_TEST_SUITE_P(From, EveryLevelTest, testing::Range(1, 650, LevelsPerTest),
                         testing::PrintToStringParamName());

}  // namespace
