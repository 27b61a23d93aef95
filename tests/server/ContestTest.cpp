/*
 * Checks the groups of simulated rivals behind the server's events, by using Contest directly
 * instead of sending requests. The fixture writes two small events of its own, a race with a
 * target and a league without one. With() wraps the work in a server call for Ann, and the clock
 * moves between such calls. What a test learns later therefore comes from the stored entry and the
 * time.
 */
#include "engine/frame/SteppedClock.h"
#include "server/core/Data.h"
#include "server/events/Contest.h"
#include "support/AssetFolder.h"
#include "support/ServerTest.h"

using Server::Contest;
using Server::ContestRow;

namespace {

constexpr double Day = 24 * 3600;

// Two events that begin each Monday: one lasts three days and ends at 10 points, the other lasts all week.
class ContestTest : public ServerTest {
 protected:
  // The folder of assets lasts until the end of this constructor, so both files are asked for
  // while it is there. Ann has signed up before, as members are made before the body runs.
  ContestTest() {
    const AssetFolder assets;
    assets.Write("server/test_race.json", R"({"schedule": {"days": 3},
      "contest": {"groupSize": 5, "target": 10, "lowestScore": 12, "highestScore": 30}})");
    assets.Write("server/test_league.json", R"({"schedule": {},
      "contest": {"groupSize": 30, "lowestScore": 2, "highestScore": 90}})");
    for (const char* event : {"test_race", "test_league"}) Server::DataFile(event);
    Engine::Time::UseSteppedClock(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2));  // a Monday
  }

  template <class F>
  void With(F work) {
    // A Contest belongs to one call, so the tests make a new one in each block and carry just
    // plain values from block to block.
    Server::Call call = Backend->NewCall(Ann.Id, {});
    Backend->Run(call, [&] { work(call); });
  }

  Player Ann{*this};
};

TEST_F(ContestTest, TheGroupStaysAndItsScoresRiseUntilTheEnd) {
  With([](Server::Call& call) { Contest(call, "test_league").Join(); });
  std::map<std::string, int> scores;
  // Days 0 to 6 belong to the running league. On days 7 and 8 it is the previous one: the scores
  // may have risen until day 7, and day 8 must repeat them.
  for (int day = 0; day < 9; ++day) {
    With([&](Server::Call& call) {
      const Contest league(call, "test_league");
      const auto entry = day < 7 ? league.Entry() : league.PreviousEntry();
      const std::vector<ContestRow> board = league.Board(*entry);
      ASSERT_EQ(board.size(), 30u);
      EXPECT_TRUE(std::is_sorted(board.begin(), board.end(), [](auto& a, auto& b) { return a.Score > b.Score; }));
      for (const ContestRow& row : board) {
        // This has to come before scores[row.Id], which would add a missing id and so hide a rival
        // who has joined the group late.
        EXPECT_TRUE(day == 0 || scores.contains(row.Id));
        EXPECT_GE(row.Score, scores[row.Id]);
        if (day == 8) EXPECT_EQ(row.Score, scores[row.Id]) << "the league was over";
        scores[row.Id] = row.Score;
      }
      // Ann scores nothing. At the start nobody is ahead of her, and after the week the 29 others
      // are.
      if (day == 0) EXPECT_EQ(league.RankOf(*entry), 1);
      if (day >= 7) EXPECT_EQ(league.RankOf(*entry), 30);
    });
    Engine::SkipSteppedClock(Day);
  }
}

TEST_F(ContestTest, WhoReachesTheTargetFirstWins) {
  With([](Server::Call& call) {
    Contest race(call, "test_race");
    EXPECT_FALSE(race.AddScore(3)) << "nobody has joined";
    race.Join();
    EXPECT_TRUE(race.AddScore(7));
    // 7 and 7 are 14, but the score stops at the target of 10, and later points are refused.
    EXPECT_TRUE(race.AddScore(7));
    EXPECT_FALSE(race.AddScore(1)) << "the target was reached";
  });
  Engine::SkipSteppedClock(3 * Day);
  With([](Server::Call& call) {
    Contest race(call, "test_race");
    EXPECT_FALSE(race.Run.IsRunning());
    const std::vector<ContestRow> board = race.Board(*race.Entry());
    EXPECT_EQ(board.front().Id, call.PlayerId);
    for (std::size_t i = 0; i < board.size(); ++i) {
      // The lowestScore of 12 lies above the target of 10, so each rival arrives too and stops at
      // 10. With equal scores the time of arrival decides the order.
      EXPECT_EQ(board[i].Score, 10);
      if (i > 0) EXPECT_GE(*board[i].FinishedAt, *board[i - 1].FinishedAt);
    }
    EXPECT_TRUE(race.Pay(*race.Entry()));
    EXPECT_FALSE(race.Pay(*race.Entry()));
  });
  // 3 and 4 days make a week, so a new race has begun. Joining it must leave the paid entry of the
  // old one readable.
  Engine::SkipSteppedClock(4 * Day);
  With([](Server::Call& call) {
    Contest race(call, "test_race");
    EXPECT_FALSE(race.Entry());
    EXPECT_TRUE(race.PreviousEntry()->IsPaid);
    race.Join();
    EXPECT_EQ(race.RankOf(*race.PreviousEntry()), 1);
  });
}

// Two or three minutes are a quick level.
TEST_F(ContestTest, TheRivalsOfALateJoinerHaveTimeForTheirScores) {
  for (const double hours : {1, 6, 24}) {
    // This wait and the one after joining make seven days together, so each round ends on the
    // start of a league.
    Engine::SkipSteppedClock(7 * Day - hours * 3600);
    With([](Server::Call& call) { Contest(call, "test_league").Join(); });
    Engine::SkipSteppedClock(hours * 3600);
    With([&](Server::Call& call) {
      const Contest league(call, "test_league");
      const std::vector<ContestRow> board = league.Board(*league.PreviousEntry());
      // A level in three minutes is 20 an hour: who joins one hour before the end may meet at most
      // 20 points.
      EXPECT_LE(board.front().Score, hours * 20);
      EXPECT_GE(board.front().Score, 3) << "they play, too";
    });
  }
}

}  // namespace
