/*
 * Plays seasons of the endless league as a client would, with requests and a stepped clock. Asking
 * for the board is also what joins a season, so the tests do that before they set a score. A week
 * on, the same request shows either a result to collect or the next season. The other tests
 * compare the points with the places where they appear again: the world board, the weekly board
 * and the team.
 */
#include "engine/frame/SteppedClock.h"
#include "support/ServerTest.h"

namespace {

class EndlessLeagueServerTest : public ServerTest {
 protected:
  // The score goes along with actions that have no use for it, so one query serves for them all.
  static Engine::JsonValue Ask(Player& player, const std::string& action, int score = 0) {
    return player.Send(
        "mutation EndlessLeagueAction($action: String!, $score: Int) {\n  endlessLeagueAction(action: $action, score: "
        "$score)\n}",
        Engine::JsonValue::Members{{"action", action}, {"score", score}});
  }
  // The event has the number 1. Events that a test sends later for the same player go on from 2.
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
  // 650 is one level short: Ann is told so and her points are refused, while Bob takes part with
  // 651.
  EXPECT_EQ(Ask(ann, "getLeaderBoard")["userStatus"], "levelNotEnough");
  EXPECT_EQ(Ask(ann, "setScore", 5)["statusCode"], 1078);
  Player bob(*this);
  ReachLevel(bob, 651);

  // Bob wins two seasons, stays away from one and comes last in another.
  const struct { int Points, Rank; } seasons[] = {{5000, 1}, {6000, 1}, {0, 0}};
  // Starts below the first id, so that the comparison holds in the first round too; after that
  // each season must have a higher id than the one before.
  std::int64_t lastSeason = 0;
  for (const auto& season : seasons) {
    const Engine::JsonValue board = Ask(bob, "getLeaderBoard");
    EXPECT_EQ(board["userStatus"], "joined");
    EXPECT_EQ(board["leagueScoreList"].Items().size(), 30u);
    EXPECT_GT(*board["seasonID"].AsWhole(), lastSeason);
    lastSeason = *board["seasonID"].AsWhole();
    EXPECT_EQ(Ask(bob, "setScore", season.Points)["statusCode"], 0);
    EXPECT_EQ(Ask(bob, "getReward")["statusCode"], 1078) << "the season is not over";
    // A winner waits two weeks: the season ends and the next one passes without him, yet the
    // result must still be there. With rank 0 it is one week, which just ends the season.
    Engine::SkipSteppedClock(Week * (season.Rank + 1));
    // The last place has nothing to collect, so this season is checked after the loop.
    if (season.Rank == 0) break;

    const Engine::JsonValue result = Ask(bob, "getLeaderBoard");
    EXPECT_EQ(result["userStatus"], "rewarded");
    EXPECT_EQ(result["prevLeagueRank"], season.Rank);
    // As long as a result waits, points are refused instead of being added to a new season.
    EXPECT_EQ(Ask(bob, "setScore", 5)["statusCode"], 1078) << "points of the season that is over";
    EXPECT_EQ(Ask(bob, "getPrevLeaderBoard")["leagueScoreList"].Items()[0]["score"], season.Points);
    // Collecting closes the old season, and the board asked for in the next round joins a new one.
    EXPECT_EQ(Ask(bob, "getReward")["statusCode"], 0);
    EXPECT_EQ(Ask(bob, "getReward")["statusCode"], 1078) << "paid before";
  }
  EXPECT_EQ(Ask(bob, "getLeaderBoard")["userStatus"], "joined") << "the last place pays nothing";
  // The season with 0 points can still be looked at, with Bob in the last row.
  EXPECT_EQ(*Ask(bob, "getPrevLeaderBoard")["leagueScoreList"].Items().back()["userid"].AsText(), bob.Id);
}

TEST_F(EndlessLeagueServerTest, RivalsHaveFinishedTheLevelsAndShowTheSameCrownsEverywhere) {
  Player ann(*this);
  ReachLevel(ann, 651);
  Ask(ann, "getLeaderBoard");
  // Three days give the rivals time to score, so that there are numbers to compare.
  Engine::SkipSteppedClock(3 * 86400);
  // The crowns on the first three pages of the world board by user id, for players above level
  // 650, which are those the league admits.
  std::map<std::string, std::int64_t> crowns;
  for (int page = 1; page <= 3; ++page) {
    const Engine::JsonValue world =
        ann.Send("mutation L($page: Int) { leaderboardAction(action: \"playerLeaderboardWorld\", page: $page) }",
                 Engine::JsonValue::Members{{"page", page}});
    for (const Engine::JsonValue& row : world["players"].Items())
      if (*row["l"].AsWhole() > 650) crowns[*row["uID"].AsText()] = *row["eS"].AsWhole();
  }
  const Engine::JsonValue board = Ask(ann, "getLeaderBoard");
  EXPECT_EQ(board["leagueScoreList"].Items().size(), 30u);
  // Simulated players need the same score on both boards. One who was on none of the three pages
  // gets 0 from the map and fails unless his score is 0.
  for (const Engine::JsonValue& row : board["leagueScoreList"].Items())
    if (row["isBot"] == true) EXPECT_EQ(crowns[*row["userid"].AsText()], *row["score"].AsWhole());
}

TEST_F(EndlessLeagueServerTest, RoundsCountOnTheWeeklyBoardAndPointsInTheTeam) {
  Player ann(*this);
  ReachLevel(ann, 651);
  ann.Send(
      "mutation { teamCreate(name: \"Knots\", description: \"\", logo: \"3\", team_type: \"open\", required_level: 1) "
      "}");
  Ask(ann, "getLeaderBoard");
  // Reads Ann's own row on the weekly board and the score of her team. The boards are asked for at
  // each call, so before and after can be compared.
  const auto scores = [&] {
    const Engine::JsonValue week = ann.Send("mutation { leaderboardAction(action: \"weeklyLeaderboard\") }");
    std::int64_t own = 0;
    for (const Engine::JsonValue& row : week["friendList"].Items())
      if (row["userID"] == ann.Id) own = *row["score"].AsWhole();
    return std::pair(own, *ann.Send("query GetMyTeam{ getMyTeam }")["team"]["teamScore"].AsWhole());
  };
  // Both scores may start above zero, so the test compares the differences.
  const auto before = scores();
  // Two rounds add 2 to the weekly board and nothing to the team. The 5 points set below add 5 to
  // the team and nothing to the weekly board.
  ann.Send("mutation($events: AWSJSON!) { syncEvents(events: $events) }",
           Engine::JsonValue::Members{{"events", R"([{"number": 2, "key": "leagueRounds", "value": 1, "count": 1},
                              {"number": 3, "key": "leagueRounds", "value": 1, "count": 1}])"}});
  Ask(ann, "setScore", 5);
  EXPECT_EQ(scores(), std::pair(before.first + 2, before.second + 5));
}

// Rounds won a week: an average player is paid in some seasons and not in others.
TEST_F(EndlessLeagueServerTest, AnAveragePlayerIsPaidInSomeSeasons) {
  Player ann(*this);
  ReachLevel(ann, 651);
  int paid = 0;
  constexpr int Seasons = 12;
  for (int season = 0; season < Seasons; ++season) {
    // This joins the season, which the score and the reward below depend on. It also shows that an
    // unpaid season does not block the next one.
    EXPECT_EQ(Ask(ann, "getLeaderBoard")["userStatus"], "joined");
    Ask(ann, "setScore", 60);
    Engine::SkipSteppedClock(Week);
    if (Ask(ann, "getReward")["statusCode"] == 0) ++paid;
  }
  // Being paid 0 or 12 times out of 12 would mean that 60 points are hopeless or certain.
  EXPECT_GT(paid, 0);
  EXPECT_LT(paid, Seasons);
}

TEST_F(EndlessLeagueServerTest, ThePointsOfASeasonShowOnBoardsAndInTheTeam) {
  Player ann(*this), bob(*this);
  bob.Send("mutation { setUsername(username: \"Bob\") }");
  ReachLevel(bob, 651);
  // Bob joins and scores before he has a team, and his points must still show in the team that he
  // creates afterwards.
  Ask(bob, "getLeaderBoard");
  Ask(bob, "setScore", 321);
  bob.Send(
      "mutation { teamCreate(name: \"Knots\", description: \"\", logo: \"3\", team_type: \"open\", required_level: 1) "
      "}");
  // Bob is the one member of his team, so the first user is his row.
  const auto inTeam = [&] {
    return *bob.Send("query GetMyTeam{ getMyTeam }")["users"].Items()[0]["endlessLeagueScore"].AsWhole();
  };
  const Engine::JsonValue board =
      ann.Send("mutation L($type: String!,$page: Int) { leaderboardAction(action : $type, page : $page)}",
               Engine::JsonValue::Members{{"type", "playerLeaderboardWorld"}, {"page", 1}});
  // Ann, who is not in the league herself, sees Bob on top of the first page with his points.
  EXPECT_EQ(board["players"].Items()[0]["uID"], bob.Id);
  EXPECT_EQ(board["players"].Items()[0]["eS"], 321);
  EXPECT_EQ(inTeam(), 321);
  // The week ends without a request from Bob, and the team must show 0 instead of the old 321.
  Engine::SkipSteppedClock(Week);
  EXPECT_EQ(inTeam(), 0) << "the next season";
}

}  // namespace
