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

// Rounds won a week: an average player is paid in some seasons and not in others.
TEST_F(EndlessLeagueServerTest, AnAveragePlayerIsPaidInSomeSeasons) {
  Player ann(*this);
  ReachLevel(ann, 651);
  int paid = 0;
  constexpr int Seasons = 12;
  for (int season = 0; season < Seasons; ++season) {
    EXPECT_EQ(Ask(ann, "getLeaderBoard")["userStatus"], "joined");
    Ask(ann, "setScore", 60);
    Engine::SkipSteppedClock(Week);
    if (Ask(ann, "getReward")["statusCode"] == 0) ++paid;
  }
  EXPECT_GT(paid, 0);
  EXPECT_LT(paid, Seasons);
}

TEST_F(EndlessLeagueServerTest, ThePointsOfASeasonShowOnBoardsAndInTheTeam) {
  Player ann(*this), bob(*this);
  bob.Send("mutation { setUsername(username: \"Bob\") }");
  ReachLevel(bob, 651);
  Ask(bob, "getLeaderBoard");
  Ask(bob, "setScore", 321);
  bob.Send(
      "mutation { teamCreate(name: \"Knots\", description: \"\", logo: \"3\", team_type: \"open\", required_level: 1) "
      "}");
  const auto inTeam = [&] {
    return *bob.Send("query GetMyTeam{ getMyTeam }")["users"].Items()[0]["endlessLeagueScore"].AsWhole();
  };
  const Engine::JsonValue board =
      ann.Send("mutation L($type: String!,$page: Int) { leaderboardAction(action : $type, page : $page)}",
               Engine::JsonValue::Members{{"type", "playerLeaderboardWorld"}, {"page", 1}});
  EXPECT_EQ(board["players"].Items()[0]["uID"], bob.Id);
  EXPECT_EQ(board["players"].Items()[0]["eS"], 321);
  EXPECT_EQ(inTeam(), 321);
  Engine::SkipSteppedClock(Week);
  EXPECT_EQ(inTeam(), 0) << "the next season";
}

}  // namespace
