/*
 * Checks when a leaderboard week counts as over and which rank the player gets among equal scores.
 * Both tests write static save data first and then ask the manager or the board, whose results
 * depend on it, so the values must be in place before the call.
 */
#include "player/GlobalSaveData.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/LeaderboardBoards.h"
#include "social/leaderboards/LeaderboardManager.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "support/GameTest.h"

namespace {

class WeekEndTest : public GameTest {};

TEST_F(WeekEndTest, AWeekHasEndedWhenALaterOneOrANewCountBegan) {
  using namespace std::chrono_literals;
  const DateTime end = std::chrono::sys_days(2026y / 3 / 9);
  const struct {
    std::optional<DateTime> Saved;
    std::chrono::hours AfterEnd;
    int Id;
    bool HasEnded;
  } cases[] = {{end, 0h, 8, true},   {end, -1h, 8, true},  // the clock was set back
               {end, 1h, 7, false},  {end, 1h, 3, true},   // the count began anew
               {end, -1h, 3, false}, {end, -1h, 10, true}, {std::nullopt, 1h, 8, false}};
  for (const auto& [saved, afterEnd, id, hasEnded] : cases) {
    // A default DateTime stands for no saved end: id 8 follows the saved 7, yet no week has ended.
    LeaderboardSaveData::_lastWeeklyEndDate = saved.value_or(DateTime());
    LeaderboardSaveData::_lastWeeklyEventId = 7;
    EXPECT_EQ(LeaderboardManager::HasWeekEnded(end + afterEnd, {.eventID = id}), hasEnded)
        << id << " after " << afterEnd.count() << " hours";
  }
}

TEST_F(WeekEndTest, EqualScoresAreOrderedByName) {
  GlobalSaveData::SetUsername("Mia");
  LeaderboardSaveData::PlayerLastSavedWeeklyScore = 5;
  std::vector<LeaderboardFriend> rows(4);
  rows[0].username = "Ann";
  rows[1].username = "Zoe";
  rows[2].username = "Tom";
  for (LeaderboardFriend& row : rows) row.score = 5;
  // The player's row is found by its user id and has no name of its own here. With "Mia" the order
  // is Ann, Mia, Tom, Zoe, which gives rank 2, while a finished board keeps the row in fourth
  // place.
  rows[3].userID = UserUtils::UserId();
  std::vector<LeaderboardFriend> paid = rows;
  WeeklyBoard board(rows), finished(paid);
  board.UpdatePlayer();
  EXPECT_EQ(board.PlayerRank(), 2);
  finished.IsFinished = true;
  finished.UpdatePlayer();
  EXPECT_EQ(finished.PlayerRank(), 4) << "as the backend has paid";
}

}  // namespace
