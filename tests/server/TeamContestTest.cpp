/*
 * Drives a team contest directly inside server calls, without the client's requests. The fixture
 * writes a schedule of its own and starts the stepped clock on a Monday; players enter teams and
 * add points, and the tests then read a team's board or the part that a player took in a run.
 * Points belong to the team for which they were collected, and a run that is over is paid only
 * after its result was shown.
 */
#include "engine/frame/SteppedClock.h"
#include "server/core/Data.h"
#include "server/teams/TeamContest.h"
#include "support/AssetFolder.h"
#include "support/ServerTest.h"

using Server::TeamContest;

namespace {

constexpr double Day = 24 * 3600;
constexpr const char* Pins = "test_pins";  // three days of each week

class TeamContestTest : public ServerTest {
 protected:
  TeamContestTest() {
    const AssetFolder assets;
    assets.Write("server/test_pins.json", R"({"schedule": {"days": 3}})");
    // Asked for while the local AssetFolder exists, as that is destroyed at the end of the
    // constructor.
    Server::DataFile(Pins);
    Engine::Time::UseSteppedClock(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2));  // a Monday
  }

  template <class F>
  void With(const Player& player, F work) {
    Server::Call call = Backend->NewCall(player.Id, {});
    Backend->Run(call, [&] { work(call); });
  }
  void Enter(const Player& player, const std::string& team) {
    With(player, [&](Server::Call& call) {
      Server::Teams teams(call);
      if (const std::string old = teams.TeamOf(call.PlayerId); !old.empty()) teams.Leave(old, call.PlayerId);
      teams.Enter(team, call.PlayerId);
    });
  }
  bool Add(const Player& player, int points) {
    bool isAdded = false;
    With(player, [&](Server::Call& call) { isAdded = TeamContest(call, Pins).AddPoints(points); });
    return isAdded;
  }
  // The points by player id, and the team's sum as "".
  std::map<std::string, int> PointsOf(const std::string& team) {
    // The order of the board is lost here. Somebody who is missing from it reads as 0 through
    // operator[], which differs from a row with -1.
    std::map<std::string, int> points;
    With(Ann, [&](Server::Call& call) {
      TeamContest contest(call, Pins);
      const std::vector<TeamContest::Row> board = contest.Board(team, contest.Run);
      for (const TeamContest::Row& row : board) points[row.PlayerId] = row.Points;
      points[""] = TeamContest::Sum(board);
    });
    return points;
  }

  Player Ann{*this}, Bob{*this};
};

TEST_F(TeamContestTest, MatesCollectUntilTheEndAndTheSumNeverFalls) {
  EXPECT_FALSE(Add(Ann, 3)) << "she has no team";
  Enter(Ann, "simteam90");
  EXPECT_TRUE(Add(Ann, 3));
  int sum = 0;
  std::map<std::string, int> atTheEnd;
  // Half-day steps check 0, 12, ... 132 hours. The run ends after 3 * 24 = 72 hours, and each
  // later board has to equal the one read then.
  for (int hour = 0; hour < 6 * 24; hour += 12, Engine::SkipSteppedClock(Day / 2)) {
    const std::map<std::string, int> points = PointsOf("simteam90");
    EXPECT_GE(points.at(""), sum) << "after " << hour << " hours";
    sum = points.at("");
    if (hour == 72) atTheEnd = points;
    if (hour > 72) EXPECT_EQ(points, atTheEnd);
  }
  EXPECT_EQ(atTheEnd[Ann.Id], 3);
  EXPECT_GT(sum, 10);
  EXPECT_FALSE(Add(Ann, 3)) << "the event is over";
}

TEST_F(TeamContestTest, PointsStayWithTheTeamForWhichTheyWereCollected) {
  Enter(Ann, "simteam90");
  Enter(Bob, "simteam90");
  EXPECT_TRUE(Add(Bob, 7));
  const int before = PointsOf("simteam90")[""];
  Enter(Bob, "simteam91");
  EXPECT_FALSE(Add(Bob, 5)) << "he has collected for another team";
  // He is on the board, but -1 tells that he does not play for this team in this run.
  EXPECT_EQ(PointsOf("simteam91")[Bob.Id], -1);
  EXPECT_EQ(PointsOf("simteam90")[""], before);
  EXPECT_EQ(PointsOf("simteam90")[Bob.Id], 7);
  Enter(Bob, "simteam90");
  EXPECT_TRUE(Add(Bob, 5));
  EXPECT_EQ(PointsOf("simteam90")[Bob.Id], 12);

  Enter(Bob, "simteam91");
  Engine::SkipSteppedClock(7 * Day);
  EXPECT_TRUE(Add(Bob, 1)) << "a new run";
  With(Bob, [](Server::Call& call) {
    TeamContest contest(call, Pins);
    EXPECT_EQ(contest.Part()->Team, "simteam91");
    const auto previous = [&] { return contest.PreviousPart([](const Server::TeamPart&) { return false; }); };
    ASSERT_TRUE(previous());
    EXPECT_EQ(previous()->Team, "simteam90");
    // The numbers stand for separate payments: 2 is paid once, and that does not use up 1.
    EXPECT_FALSE(contest.Pay(*previous(), 2)) << "the game has not seen the result";
    contest.NoteShown(*previous());
    EXPECT_TRUE(contest.Pay(*previous(), 2));
    EXPECT_FALSE(contest.Pay(*previous(), 2));
    EXPECT_TRUE(contest.Pay(*previous(), 1));
  });
}

TEST_F(TeamContestTest, ManyAccountsOfOnePersonDoNotFillTheBoard) {
  Enter(Ann, "simteam90");
  EXPECT_TRUE(Add(Ann, 3));
  // Each account leaves before the next one enters, so they do not take up the team's places,
  // while their points could still crowd its board.
  for (int i = 0; i < 400; ++i) {
    Server::Call call = Backend->NewCall(Engine::Format("eve{}", i), {});
    Backend->Run(call, [&] {
      Server::Teams teams(call);
      teams.Enter("simteam90", call.PlayerId);
      TeamContest(call, Pins).AddPoints(10'000);
      teams.Leave("simteam90", call.PlayerId);
    });
  }
  std::map<std::string, int> points = PointsOf("simteam90");
  // The size includes the sum under "", so at most 308 players are listed although 401 have
  // collected. Ann stays with only 3 points against 10,000.
  EXPECT_LT(points.size(), 310u);
  EXPECT_EQ(points[Ann.Id], 3);
}

}  // namespace
