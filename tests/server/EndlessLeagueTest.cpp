#include "engine/frame/SteppedClock.h"
#include "support/ServerTest.h"

namespace {

class EndlessLeagueServerTest : public ServerTest {
 protected:
  static Engine::JsonValue Ask(Player& player, const std::string& action, int score = 0) {
    return player.Send(
        "mutation EndlessLeagueAction($action: String!, $score: Int) {\n  endlessLeagueAction(action: $action, score: "
        "$score)\n}",
        Engine::JsonValue::Members{{"action", action}, {"score", score}});
  }
  static void ReachLevel(Player& player, int level) {
    const std::string events = Engine::Format(R"([{"number": 1, "key": "levelv2", "value": {}, "count": 1}])", level);
    player.Send("mutation($events: AWSJSON!) { syncEvents(events: $events) }",
                Engine::JsonValue::Members{{"events", events}});
  }
  static constexpr double Week = 7 * 86400;
};

TEST_F(EndlessLeagueServerTest, ASeasonFromJoiningToTheReward) {
  Player ann(*this);
  ReachLevel(ann, 650);
  EXPECT_EQ(Ask(ann, "getLeaderBoard")["userStatus"], "levelNotEnough");
  EXPECT_EQ(Ask(ann, "setScore", 5)["statusCode"], 1078);
  Player bob(*this);
  ReachLevel(bob, 651);

  // Bob wins two seasons, stays away from one and comes last in another.
  const struct { int Points, Rank; } seasons[] = {{5000, 1}, {6000, 1}, {-7, 0}};
  std::int64_t lastSeason = 0;
  for (const auto& season : seasons) {
    const Engine::JsonValue board = Ask(bob, "getLeaderBoard");
    EXPECT_EQ(board["userStatus"], "joined");
    EXPECT_EQ(board["leagueScoreList"].Items().size(), 30u);
    EXPECT_GT(*board["seasonID"].AsWhole(), lastSeason);
    lastSeason = *board["seasonID"].AsWhole();
    EXPECT_EQ(Ask(bob, "setScore", season.Points)["statusCode"], 0);
    EXPECT_EQ(Ask(bob, "getReward")["statusCode"], 1078) << "the season is not over";
    Engine::SkipSteppedClock(Week * (season.Rank + 1));
    if (season.Rank == 0) break;

    const Engine::JsonValue result = Ask(bob, "getLeaderBoard");
    EXPECT_EQ(result["userStatus"], "rewarded");
    EXPECT_EQ(result["prevLeagueRank"], season.Rank);
    EXPECT_EQ(Ask(bob, "setScore", 5)["statusCode"], 1078) << "points of the season that is over";
    EXPECT_EQ(Ask(bob, "getPrevLeaderBoard")["leagueScoreList"].Items()[0]["score"], season.Points);
    EXPECT_EQ(Ask(bob, "getReward")["statusCode"], 0);
    EXPECT_EQ(Ask(bob, "getReward")["statusCode"], 1078) << "paid before";
  }
  EXPECT_EQ(Ask(bob, "getLeaderBoard")["userStatus"], "joined") << "the last place pays nothing";
  EXPECT_EQ(*Ask(bob, "getPrevLeaderBoard")["leagueScoreList"].Items().back()["userid"].AsText(), bob.Id);
}

}  // namespace
