/*
 * Plays the level race as one player, through the mutation that carries an action and a score. Ask
 * gives the whole answer, Do only whether it was accepted, and GetStatus the state in which the
 * server sees her. She joins, adds won levels until the goal is reached, and then takes the
 * reward. The event returns every 14 days, so the tests skip the clock to end one race and reach
 * the next.
 */
#include "support/ServerTest.h"

namespace {

// The values are compared with the userStatus of the answers, so their order and the start at 1
// must stay.
enum Status { NotJoined = 1, Joined, Rewarded, Closed, Lost };

class LevelRaceServerTest : public ServerTest {
 protected:
  LevelRaceServerTest() { Engine::Time::UseSteppedClock(FirstDay); }

  Engine::JsonValue Ask(const std::string& action, int score = 0) {
    return Ann.Send(
        "mutation levelRaceAction($action: String!, $score: Int) { levelRaceAction(action: $action, score: $score) }",
        Engine::JsonValue::Members{{"action", action}, {"score", score}});
  }
  bool Do(const std::string& action, int score = 0) { return Ask(action, score)["statusCode"] == 0; }
  std::int64_t GetStatus() { return *Ask("leaderboard")["userStatus"].AsWhole(); }

  static constexpr double Hour = 3600, Day = 24 * Hour;
  static constexpr Engine::DateTime FirstDay = CalendarDay(1);  // the Tuesday on which the race begins
  Player Ann{*this};
};

TEST_F(LevelRaceServerTest, AWinnerIsPaidOnceAndCanJoinAgain) {
  EXPECT_EQ(GetStatus(), NotJoined);
  EXPECT_FALSE(Do("setScore", 3));
  ASSERT_TRUE(Do("join"));
  EXPECT_FALSE(Do("join"));
  EXPECT_TRUE(Do("setScore", 14));
  EXPECT_EQ(GetStatus(), Joined);
  EXPECT_FALSE(Do("getReward"));
  EXPECT_TRUE(Do("setScore", 9));
  const Engine::JsonValue race = Ask("leaderboard");
  EXPECT_EQ(race["userStatus"], Rewarded);
  // 14 and 9 would be 23, but the count stops at the goal of 15.
  EXPECT_EQ(race["userWinCount"], 15);
  EXPECT_EQ(race["leaderboardUsers"].Items().size(), 5u);
  EXPECT_EQ(*race["winnerUsers"]["winner1"].AsText(), Ann.Id);

  Engine::SkipSteppedClock(5 * Day);
  EXPECT_EQ(GetStatus(), Rewarded) << "the reward waits after the event";
  // With the five days before, this makes 14, the distance to the next event.
  Engine::SkipSteppedClock(9 * Day);
  EXPECT_EQ(GetStatus(), Rewarded) << "also when the next one has begun";
  EXPECT_TRUE(Do("getReward"));
  EXPECT_FALSE(Do("getReward"));
  EXPECT_EQ(GetStatus(), NotJoined);
  EXPECT_TRUE(Do("join"));
  EXPECT_EQ(Ask("leaderboard")["userWinCount"], 0);
}

TEST_F(LevelRaceServerTest, AnAveragePlayerWinsSomeRacesAndLosesSome) {
  int won = 0, lost = 0;
  for (int event = 0; event < 12; ++event) {
    ASSERT_TRUE(Do("join"));
    for (int session = 0; session < 5; ++session) {  // 15 levels in two and a half days
      Engine::SkipSteppedClock(12 * Hour);
      // The result is not checked, because the score is refused once somebody else has won the
      // race.
      Do("setScore", 3);
    }
    const std::int64_t status = GetStatus();
    if (status == Rewarded) {
      ++won;
      EXPECT_TRUE(Do("getReward"));
    }
    if (status == Lost) {
      ++lost;
      EXPECT_FALSE(Do("setScore", 3));
      EXPECT_FALSE(Do("getReward"));
      EXPECT_TRUE(Do("join")) << "another group";
      EXPECT_EQ(GetStatus(), Joined);
    }
    Engine::SkipSteppedClock(Day);
    EXPECT_EQ(GetStatus(), status == Rewarded ? Closed : Lost) << "whoever has not finished has lost";
    EXPECT_FALSE(Do("join"));
    // 2.5 days of play, 1 day and these 10.5 make 14, so each pass starts at the same hour of a
    // new event.
    Engine::SkipSteppedClock(10.5 * Day);
  }
  EXPECT_GT(won, 0);
  EXPECT_GT(lost, 0);
}

}  // namespace
