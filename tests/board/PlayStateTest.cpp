/*
 * Checks how the board moves between its states and when it tells others. The fixture starts a
 * level, waits for control and then records each announced change as a pair of old and new state.
 * The tests change states directly and let time pass, which separates the change itself from a
 * delayed announcement. They also cover postponed shifts, refused changes and the counting of
 * turns.
 */
#include "board/grid/BoardGeometry.h"
#include "board/items/Cell.h"
#include "foundation/signals/BoardSignals.h"
#include "support/PlayTest.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Change = std::pair<BoardState, BoardState>;

class PlayStateTest : public PlayTest {
 protected:
  PlayStateTest() {
    Start("DL1");
    EXPECT_TRUE(Wait());
    // Added after Wait, so Changes holds nothing from the start of the level.
    Signals::Get<BoardStateChanged>().AddListener(
        &_listener, [this](BoardState from, BoardState to) { Changes.emplace_back(from, to); });
  }
  std::vector<Change> Changes;

 private:
  struct : Tracked {
  } _listener;
};

TEST_F(PlayStateTest, ANewStateCancelsALateAnnouncementAndTheSameOneDoesNot) {
  using enum BoardState;
  Board().ChangeBoardState(Options, 0.5f);
  // Repeating the state neither announces it now nor drops the pending announcement.
  Board().ChangeBoardState(Options);
  EXPECT_TRUE(Changes.empty());
  World->Run(0.6);
  EXPECT_THAT(Changes, ElementsAre(Change(UserControl, Options)));

  Changes.clear();
  Board().ChangeBoardState(UserControl, 0.5f);
  // The earlier change took effect although its announcement is dropped, so this one names
  // UserControl as the old state.
  Board().ChangeBoardState(InGamePurchase);
  World->Run(0.6);
  EXPECT_THAT(Changes, ElementsAre(Change(UserControl, InGamePurchase)));

  Changes.clear();  // also in the very frame in which it is due
  MicroDelayedCall::DelayedCall(0.2f, Action<>([] { Board().ChangeBoardState(Options); }));
  Board().ChangeBoardState(UserControl, 0.5f);
  // One step of a whole second makes the call at 0.2 and the announcement at 0.5 due together.
  World->Step(1);
  EXPECT_THAT(Changes, ElementsAre(Change(UserControl, Options)));
}

TEST_F(PlayStateTest, ShiftIsPostponedWhileTheOptionsAreOpen) {
  BoardCell& cell = *BoardUtils::AllBoardCells.back();
  Board().ChangeBoardState(BoardState::Options);
  EXPECT_FALSE(Board().CanSwitchBoardState());
  cell.Cell->CurrentHealth = 0;
  cell.FreeBoardCell();
  Board().Shift();
  World->Run(1);
  EXPECT_FALSE(cell.Cell || cell.IsTargetedFromCell);
  // Leaving the options runs the postponed shift, so the board is in Shifting at once.
  Board().ChangeBoardState(BoardState::UserControl);
  EXPECT_EQ(Board().BoardState, BoardState::Shifting);
  ASSERT_TRUE(Wait());
  EXPECT_TRUE(cell.Cell);
  EXPECT_TRUE(Board().CanSwitchBoardState());
}

TEST_F(PlayStateTest, InvalidTransitionsAreRefusedExceptInConnectItemsLevels) {
  Board().ChangeBoardState(BoardState::OutOfMove);
  EXPECT_EQ(Board().BoardState, BoardState::UserControl);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("OldBoardState : UserControl - NewBoardState : OutOfMove")));
  // With this difficulty the change that was just refused goes through.
  LevelManager::Instance()->CurrentLevel()->difficulty = LevelDifficulty::CI;
  Board().ChangeBoardState(BoardState::OutOfMove);
  EXPECT_EQ(Board().BoardState, BoardState::OutOfMove);
}

TEST_F(PlayStateTest, ATurnEndsWithItsLastAction) {
  std::vector<int> finished;
  struct Listener : Tracked {
  } listener;
  Signals::Get<OnTurnFinished>().AddListener(&listener, [&finished](int turn) { finished.push_back(turn); });
  // Turn 7 is added twice and needs two removals, so 8 finishes first. Removing -1 reports
  // nothing.
  for (const int id : {7, 7, 8, -1}) Board().AddTurnId(id);
  for (const int id : {7, 8, -1}) Board().RemoveTurnId(id);
  EXPECT_THAT(finished, ElementsAre(8));
  Board().RemoveTurnId(7);
  EXPECT_THAT(finished, ElementsAre(8, 7));
  Board().RemoveTurnId(7);
  EXPECT_THAT(TakeErrors(), ElementsAre("TurnId : 7 is already finished !"));
}

}  // namespace
