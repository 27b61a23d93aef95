/*
 * Plays badge races from joining to the reward by sending badgeRaceAction requests and moving the
 * stepped clock between them. The fixture puts the clock on the start of a race, and a round of
 * the longer tests lasts 14 days, so that the next round starts on a new race again. Results are
 * read from userStatus, the status code and the order of the board.
 */
#include "support/ServerTest.h"

namespace {

class BadgeRaceServerTest : public ServerTest {
 protected:
  // A Friday on which the race begins.
  BadgeRaceServerTest() { Engine::Time::UseSteppedClock(CalendarDay(4)); }
  static Engine::JsonValue Ask(Player& player, const char* action, int badges = 0) {
    return player.Send(
        "mutation badgeRaceAction($action: String!, $badge: Int) { badgeRaceAction(action: $action, badge : $badge) }",
        Engine::JsonValue::Members{{"action", action}, {"badge", badges}});
  }
  // The values of userStatus in an answer. Joined is 2 and Rewarded is 3; 4 is left out.
  enum { NotJoined = 1, Joined, Rewarded, Closed = 5 };
  static constexpr double Day = 86400;
};

TEST_F(BadgeRaceServerTest, PaysByRankWhenTheRaceHasEnded) {
  Player ann(*this);
  const auto ask = [&](const char* action, int badges = 0) { return Ask(ann, action, badges); };
  // The first race is won, and nothing is earned in the second.
  for (const int badges : {500, 0}) {
    EXPECT_EQ(ask("leaderboard")["userStatus"], NotJoined);
    // Badges are refused before joining, with the same 1078 that a reward out of turn gets.
    EXPECT_EQ(ask("setBadge", 5)["statusCode"], 1078);
    EXPECT_EQ(ask("join")["statusCode"], 0);
    EXPECT_EQ(ask("setBadge", badges)["statusCode"], 0);
    EXPECT_EQ(ask("leaderboard")["userStatus"], Joined);
    EXPECT_EQ(ask("getReward")["statusCode"], 1078) << "the race is not over";
    // Four days are past the end of the race but before the next one, so the result can be seen
    // while joining is refused.
    Engine::SkipSteppedClock(4 * Day);
    const Engine::JsonValue result = ask("leaderboard");
    EXPECT_EQ(result["userStatus"], badges > 0 ? Rewarded : NotJoined);
    EXPECT_EQ(result["prevLeaderboardUsers"].Items().size(), 30u);
    const auto& users = result["leaderboardUsers"].Items();
    // With 500 badges Ann must lead the board, with 0 she must be its last row.
    EXPECT_EQ(*(badges > 0 ? users.front() : users.back())["userID"].AsText(), ann.Id);
    EXPECT_EQ(ask("getReward")["statusCode"], badges > 0 ? 0 : 1078);
    // A reward is paid once; the second request is refused in both rounds.
    EXPECT_EQ(ask("getReward")["statusCode"], 1078);
    EXPECT_EQ(ask("leaderboard")["userStatus"], badges > 0 ? Closed : NotJoined) << "a result to look at";
    EXPECT_EQ(ask("join")["statusCode"], 1078) << "between two races";
    // 4 and 10 days make 14, which is the start of the next race.
    Engine::SkipSteppedClock(10 * Day);
  }
}

TEST_F(BadgeRaceServerTest, RivalsHaveRacedFromTheStartWheneverThePlayerJoins) {
  Player ann(*this);
  // Ten seconds before the end of the third day. With one badge Ann is still last, so the rivals
  // cannot have started from zero when she joined.
  Engine::SkipSteppedClock(3 * Day - 10);
  EXPECT_EQ(Ask(ann, "join")["statusCode"], 0);
  Ask(ann, "setBadge", 1);
  EXPECT_EQ(*Ask(ann, "leaderboard")["leaderboardUsers"].Items().back()["userID"].AsText(), ann.Id);
}

TEST_F(BadgeRaceServerTest, AnAveragePlayerIsPaidInSomeRaces) {
  Player ann(*this);
  int paid = 0;
  constexpr int Races = 12;
  for (int race = 0; race < Races; ++race) {
    EXPECT_EQ(Ask(ann, "join")["statusCode"], 0);
    Ask(ann, "setBadge", 100);  // 30 levels, of which one in six is lost
    Engine::SkipSteppedClock(3 * Day);
    if (Ask(ann, "getReward")["statusCode"] == 0) ++paid;
    // 3 and 11 days make 14, so the join of the next round falls on the start of a race.
    Engine::SkipSteppedClock(11 * Day);
  }
  // Neither 0 nor 12 of the 12 races may pay, or the rivals would be too strong or too weak for
  // this score.
  EXPECT_GT(paid, 0);
  EXPECT_LT(paid, Races);
}

}  // namespace
