/*
 * Plays the winning streak event as one player, with Ask for the whole answer and Do for whether
 * it was accepted. The way leads through three stages: join, reach the target, take the reward,
 * and only then is the next stage open. The userStatus tells where she is: 1 before joining, 2
 * while playing, 3 with a reward waiting, 4 after the last stage and 5 when somebody else has won.
 */
#include "support/ServerTest.h"

namespace {

class StreakVoyageServerTest : public ServerTest {
 protected:
  // A Tuesday on which the voyage begins.
  StreakVoyageServerTest() { Engine::Time::UseSteppedClock(CalendarDay(8)); }
  Engine::JsonValue Ask(const std::string& action, int score = 0) {
    return Ann.Send(
        "mutation winStreakAction($action: String!, $score: Int) { winStreakAction(action: $action, score : $score) }",
        Engine::JsonValue::Members{{"action", action}, {"score", score}});
  }
  bool Do(const std::string& action, int score = 0) { return Ask(action, score)["statusCode"] == 0; }

  Player Ann{*this};
};

TEST_F(StreakVoyageServerTest, EachStageIsHarderAndPaysOnce) {
  const struct {
    int Target;
    std::size_t Players;
  } stages[] = {{4, 5}, {6, 4}, {8, 3}};
  int step = 0;
  for (const auto& stage : stages) {
    EXPECT_EQ(Ask("leaderboard")["userStatus"], 1);
    ASSERT_TRUE(Do("join"));
    // One less than the target, such as 3 of 4, must not win yet.
    EXPECT_TRUE(Do("setScore", stage.Target - 1));
    EXPECT_TRUE(Do("setScore", 0)) << "a lost level";
    EXPECT_EQ(Ask("leaderboard")["userStatus"], 2);
    EXPECT_TRUE(Do("setScore", stage.Target));
    const Engine::JsonValue voyage = Ask("leaderboard");
    EXPECT_EQ(voyage["userStatus"], 3);
    EXPECT_EQ(voyage["userStep"], ++step);
    EXPECT_EQ(voyage["leaderboardUsers"].Items().size(), stage.Players);
    EXPECT_EQ(*voyage["winnerUser"].AsText(), Ann.Id);
    EXPECT_TRUE(Do("getReward"));
    // The second claim is refused, and the next pass finds status 1 again, now for the following
    // stage.
    EXPECT_FALSE(Do("getReward"));
  }
  EXPECT_EQ(Ask("leaderboard")["userStatus"], 4) << "there is no fourth stage";
  EXPECT_FALSE(Do("join"));
  Engine::SkipSteppedClock(14 * 86400);
  EXPECT_EQ(Ask("leaderboard")["userStatus"], 1);
  EXPECT_EQ(Ask("leaderboard")["userStep"], 1);
}

TEST_F(StreakVoyageServerTest, WhoHasLostTriesTheSameStageAgain) {
  // Somebody wins in most events, though not in each.
  for (int event = 0; event < 12 && Ask("leaderboard")["userStatus"] != 5; ++event) {
    // With the 71 hours below this makes 14 days, so each event is joined at the same hour as the
    // one before.
    if (event > 0) Engine::SkipSteppedClock(11 * 86400 + 3600);
    ASSERT_TRUE(Do("join"));
    Engine::SkipSteppedClock(71 * 3600);
  }
  // The loop also ends after twelve events without a loss, and then there would be nothing to
  // test.
  ASSERT_EQ(Ask("leaderboard")["userStatus"], 5);
  EXPECT_FALSE(Do("setScore", 4));
  EXPECT_TRUE(Do("join"));
  EXPECT_EQ(Ask("leaderboard")["userStep"], 1);
}

}  // namespace
