/*
 * Checks the world board and the weekly contest through the same mutation that a player sends. Ask
 * sends an action, and ReachLevel reports a level as an event, from which the server makes places
 * and scores. In the weekly tests the order of calls matters: asking for the weekly board enters
 * the player with the level she has then, later levels make her score, and skipping the clock by a
 * week ends the contest and makes the reward due.
 */
#include "engine/frame/SteppedClock.h"
#include "server/players/Player.h"
#include "support/ServerTest.h"

namespace {

class LeaderboardTest : public ServerTest {
 protected:
  static Engine::JsonValue Ask(Player& player, const std::string& type, int page = 1) {
    return player.Send(
        "mutation LeaderboardMutation($type: String!,$page: Int) { leaderboardAction(action : $type, page : $page)}",
        Engine::JsonValue::Members{{"type", type}, {"page", page}});
  }
  // The number is that of the event, and the tests count it up for each player with each level
  // they report.
  static void ReachLevel(Player& player, int level, int number) {
    const std::string events =
        Engine::Format(R"([{"number": {}, "key": "levelv2", "value": {}, "count": 1}])", number, level);
    player.Send("mutation($events: AWSJSON!) { syncEvents(events: $events) }",
                Engine::JsonValue::Members{{"events", events}});
  }
};

TEST_F(LeaderboardTest, ThePagesHoldEveryPlayerOnceWithTheBestFirst) {
  // Ann gets a level but no name, Bob a name but no level, and both belong on the board. The third
  // has neither and must not appear.
  Player ann(*this), bob(*this), nameless(*this);
  bob.Send("mutation { setUsername(username: \"Bob\") }");
  ReachLevel(ann, 120, 1);
  constexpr int others = 50;  // the server makes the board in several steps
  Server::Call call = Backend->NewCall({}, {});
  Backend->Run(call, [&] {
    // These records go straight into the storage, without an account being opened for each. Their
    // ids begin with "other", by which they are counted below.
    for (int i = 0; i < others; ++i) call.Records.Put(Engine::Format("other{}", i), Server::Player{.Username = "Cem"});
  });
  const auto pages = *Ask(ann, "playerLeaderboardWorld")["totalPage"].AsWhole();
  EXPECT_GT(pages, 3);
  int own = 0, rank = 0;
  std::int64_t last = 1000;
  std::set<std::string> ids;
  std::map<std::int64_t, std::vector<std::string>> namesOnLevel;
  for (int page = 1; page <= pages; ++page) {
    const Engine::JsonValue answer = Ask(ann, "playerLeaderboardWorld", page);
    for (const Engine::JsonValue& row : answer["players"].Items()) {
      ++rank;
      // The insertion fails if an id was already on this page or an earlier one, which would show
      // that pages overlap.
      EXPECT_TRUE(ids.insert(*row["uID"].AsText()).second);
      EXPECT_LE(*row["l"].AsWhole(), last);
      last = *row["l"].AsWhole();
      if (row["eS"] == 0) namesOnLevel[last].push_back(*row["u"].AsText());
      if (*row["uID"].AsText() == ann.Id) own = rank;
    }
  }
  EXPECT_TRUE(ids.contains(bob.Id));
  EXPECT_EQ(std::ranges::count_if(ids, [](const std::string& id) { return id.starts_with("other"); }), others);
  EXPECT_FALSE(ids.contains(nameless.Id));
  EXPECT_EQ(Ask(ann, "playerLeaderboardRank")["rank"], own);
  // An empty list or a single name would count as sorted, so this also needs several names on
  // level 20.
  EXPECT_FALSE(std::ranges::is_sorted(namesOnLevel[20])) << "nobody is ahead because of his name";
}

TEST_F(LeaderboardTest, TheRewardOfAWeekIsPaidOnce) {
  Player ann(*this), bob(*this);
  ReachLevel(ann, 50, 1);
  const std::int64_t week = *Ask(ann, "weeklyLeaderboard")["eventID"].AsWhole();
  ReachLevel(ann, 400, 2);
  Ask(bob, "weeklyLeaderboard");
  EXPECT_EQ(Ask(ann, "weeklyGetReward")["statusCode"], 1078);  // the week has not ended
  Engine::SkipSteppedClock(7 * 86400);
  // The finished week must keep 400 - 50 = 350 and not become 351.
  ReachLevel(ann, 401, 3);  // counts for the new week
  const Engine::JsonValue finished = Ask(ann, "weeklyLeaderboardPrev");
  EXPECT_EQ(finished["eventID"], week);
  EXPECT_EQ(finished["friendList"].Items().front()["userID"], ann.Id);
  EXPECT_EQ(finished["friendList"].Items().front()["score"], 350) << "she came with level 50";
  EXPECT_EQ(Ask(ann, "weeklyLeaderboard")["eventID"], week + 1);
  // The first claim pays. The second gets 1078, the same answer as a week that has not ended and a
  // player who has won nothing.
  EXPECT_EQ(Ask(ann, "weeklyGetReward")["statusCode"], 0);
  EXPECT_EQ(Ask(ann, "weeklyGetReward")["statusCode"], 1078);
  EXPECT_EQ(Ask(bob, "weeklyGetReward")["statusCode"], 1078);  // has won nothing

  // Ann entered this week with level 401 when its board was asked for above. Her reward can still
  // be seen after eight weeks and is gone after nine.
  ReachLevel(ann, 800, 4);
  Engine::SkipSteppedClock(8 * 7 * 86400);
  EXPECT_EQ(Ask(ann, "weeklyLeaderboardPrev")["eventID"], week + 1) << "the reward waits";
  Engine::SkipSteppedClock(7 * 86400);
  EXPECT_EQ(Ask(ann, "weeklyGetReward")["statusCode"], 1078) << "but not for ever";

  ReachLevel(ann, 1200, 5);  // without the board, as before it opens
  Engine::SkipSteppedClock(14 * 86400);
  EXPECT_EQ(Ask(ann, "weeklyGetReward")["statusCode"], 1078);
}

TEST_F(LeaderboardTest, ALateClaimDoesNotTakeTheRewardOfTheNextWeek) {
  Player ann(*this);
  std::vector<Engine::JsonValue> weeks;
  ReachLevel(ann, 50, 1);
  // The clock moves at the end of each pass, so the first week brings her from level 50 to 400,
  // the second from 400 to 800, and both have ended with a reward that waits.
  for (int i = 0; i < 2; ++i, Engine::SkipSteppedClock(7 * 86400)) {
    weeks.push_back(Ask(ann, "weeklyLeaderboard")["eventID"]);
    ReachLevel(ann, 400 * (i + 1), i + 2);
  }
  // The older week comes first. The second claim must be refused although the next reward is
  // already waiting; that one is paid only after the board of its week has been shown.
  for (const Engine::JsonValue& week : weeks) {
    EXPECT_EQ(Ask(ann, "weeklyLeaderboardPrev")["eventID"], week);
    EXPECT_EQ(Ask(ann, "weeklyGetReward")["statusCode"], 0);
    EXPECT_EQ(Ask(ann, "weeklyGetReward")["statusCode"], 1078);
  }
}

// The game does so, too, and the reward depends on the place.
TEST_F(LeaderboardTest, EqualScoresOfAWeekAreOrderedByName) {
  Engine::Time::UseSteppedClock(CalendarDay(0));  // as the week begins, nobody has won a level
  Player ann(*this);
  ann.Send("mutation { setUsername(username: \"Mia\") }");
  const Engine::JsonValue week = Ask(ann, "weeklyLeaderboard");
  std::vector<std::string> names;
  for (const Engine::JsonValue& row : week["friendList"].Items()) {
    EXPECT_EQ(row["score"], 0);
    if (row["eS"] == 0) names.push_back(*row["username"].AsText());
  }
  // With only a few names the order could be right by chance, and an empty list would always pass.
  EXPECT_GT(names.size(), 20u);
  EXPECT_TRUE(std::ranges::is_sorted(names));
}

}  // namespace
