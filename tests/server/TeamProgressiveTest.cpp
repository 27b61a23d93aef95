/*
 * Follows a team event from the client's side: pins raise the score of the team, the score opens
 * three chests, and the end of the run brings a reward for the rank. Chests and rank are claimed
 * by separate requests, each for the current run or, with prev, for an earlier one that still
 * waits. The tests end and begin runs by server commands or let them pass on the stepped clock.
 * They ask for the event before claiming an earlier run, as it has to be shown first.
 */
#include "engine/data/Json.h"
#include "server/population/Population.h"
#include "support/ServerTest.h"

using Engine::JsonValue;
using Fields = JsonValue::Members;

namespace {

constexpr double OneDay = 24 * 3600;

class TeamProgressiveServerTest : public ServerTest {
 protected:
  TeamProgressiveServerTest() { Engine::Time::UseSteppedClock(Noon); }
  static constexpr Engine::DateTime Noon = CalendarDay(9, std::chrono::hours(12));  // the first one of a run

  static void Join(Player& player, const std::string& team) {
    player.Send("mutation A($t: String!) { teamUserJoin(team_id: $t) }", Fields{{"t", team}});
  }
  static JsonValue Event(Player& player) { return player.Send("mutation A {teamProgressiveEventLeaderboard}"); }
  static JsonValue Add(Player& player, int pins) {
    return player.Send("mutation A($pin: Int!) {teamProgressiveEventSetPin(pin: $pin)}", Fields{{"pin", pins}});
  }
  static JsonValue Open(Player& player, int chest, bool prev = false) {
    return player.Send("mutation A($c: Int!, $p: Boolean!) {teamProgressiveEventGetChest(chest: $c, prev: $p)}",
                       Fields{{"c", chest}, {"p", prev}})["statusCode"];
  }
  static JsonValue CollectRank(Player& player, bool prev) {
    return player.Send("mutation A($p: Boolean!) {teamProgressiveEventGetReward(prev: $p)}",
                       Fields{{"p", prev}})["statusCode"];
  }
  // An open team of the population.
  std::string TeamId() {
    Server::Call call = Backend->NewCall(Ann.Id, {});
    // A team without a required level, so that Join works at once whatever level she has; the id
    // is empty when there is none.
    for (const Server::SimulatedTeam& team : Server::Population::Of(call)->Teams)
      if (team.IsOpen && team.RequiredLevel == 0) return team.Id;
    return {};
  }

  Player Ann{*this};
};

TEST_F(TeamProgressiveServerTest, EveryRewardIsPaidOnceAndWaitsWhileTheNextEventRuns) {
  const JsonValue invitation = Event(Ann);
  EXPECT_EQ(invitation["statusCode"], 1045);
  // At noon of the first day 4.5 days are left, 388800 seconds. Somebody without a team is told
  // this too, next to the refusal.
  EXPECT_EQ(invitation["remainingTime"], 4.5 * OneDay);
  EXPECT_EQ(Add(Ann, 5)["statusCode"], 1045);
  Join(Ann, TeamId());
  const JsonValue first = Event(Ann);
  EXPECT_EQ(first["userEventStatus"], "valid");
  EXPECT_EQ(first["remainingTime"], 4.5 * OneDay);
  EXPECT_EQ(Open(Ann, 1), 1078) << "nothing is reached, and she has no pins";
  // At least 70 and not exactly, because she is not the only member of this team.
  EXPECT_GE(*Add(Ann, 70)["lastTeamScore"].AsWhole(), 70);
  EXPECT_EQ(Open(Ann, 1), 0);
  EXPECT_EQ(Open(Ann, 1), 1078);
  // 0 and 4 lie just outside the chests 1 to 3.
  for (const int chest : {0, 4}) EXPECT_EQ(Open(Ann, chest), 1078);
  EXPECT_EQ(CollectRank(Ann, false), 1078) << "the event still runs";

  Backend->RunCommand("end team_progressive");
  EXPECT_EQ(Add(Ann, 5)["statusCode"], 1078);
  JsonValue over = Event(Ann);
  EXPECT_EQ(over["remainingTime"], 0);
  EXPECT_EQ(over["remainingRewardedTime"], 0) << "the results are not known yet";
  EXPECT_EQ(over["userStatus"], "notRewarded");
  // The results are missing right at the end and known 61 seconds later, when the time for
  // claiming has begun.
  Engine::SkipSteppedClock(61);
  over = Event(Ann);
  EXPECT_EQ(over["userStatus"], "rewarded");
  EXPECT_GT(*over["remainingRewardedTime"].AsWhole(), 8 * OneDay);

  Backend->RunCommand("begin team_progressive");
  // After the restart, the opened chest and the waiting reward have to come from what the server
  // has stored.
  Restart();
  const JsonValue next = Event(Ann);
  EXPECT_NE(next["eventID"], first["eventID"]);
  EXPECT_EQ(next["prev"]["eventID"], first["eventID"]);
  EXPECT_EQ(next["prev"]["userStatus"], "rewarded");
  EXPECT_EQ(next["prev"]["chestCollect"]["chest_1"], true);
  EXPECT_EQ(next["chestCollect"]["chest_1"], false);
  EXPECT_EQ(CollectRank(Ann, true), 0);
  EXPECT_EQ(CollectRank(Ann, true), 1078);
  EXPECT_EQ(Event(Ann)["prev"]["userStatus"], "notRewarded");
}

TEST_F(TeamProgressiveServerTest, TheRewardsOfSeveralEventsWaitAndALateClaimTakesNoneOfThem) {
  Join(Ann, TeamId());
  std::vector<JsonValue> events;
  for (int i = 0; i < 4; ++i, Engine::SkipSteppedClock(14 * OneDay)) {
    EXPECT_GE(*Add(Ann, 150)["lastTeamScore"].AsWhole(), 150);
    events.push_back(Event(Ann)["eventID"]);
  }
  for (const JsonValue& event : events) {
    EXPECT_EQ(Event(Ann)["prev"]["eventID"], event);
    // 150 pins reach all three chests. They are claimed for the earlier run, then the rank, and
    // the next Event moves on to the following run.
    for (const int chest : {1, 2, 3}) EXPECT_EQ(Open(Ann, chest, true), 0);
    EXPECT_EQ(CollectRank(Ann, true), 0);
    EXPECT_EQ(CollectRank(Ann, true), 1078) << "the game has not shown the next one";
  }
  EXPECT_EQ(Event(Ann)["prev"]["userStatus"], "notRewarded");
}

TEST_F(TeamProgressiveServerTest, WhoeverChangesTheTeamIsStillPaidByTheOldOne) {
  const std::string team = TeamId();
  Join(Ann, team);
  Add(Ann, 70);
  Ann.Send("mutation A($t: String!) { teamUserLeave(team_id: $t) }", Fields{{"t", team}});
  Ann.Send(
      "mutation A { teamCreate(name: \"Knots\", description: \"\", logo: \"3\", team_type: \"open\", "
      "required_level: 0) }");
  const JsonValue running = Event(Ann);
  EXPECT_EQ(running["userEventStatus"], "otherTeam");
  ASSERT_EQ(running["leaderboardUsers"].Size(), 1u);
  // She is the only one in the new team, and -1 shows that her pins do not count for it in this
  // run.
  EXPECT_EQ(running["leaderboardUsers"].Items().front()["pin"], -1);
  EXPECT_EQ(running["teamScore"], 0);
  EXPECT_EQ(Add(Ann, 5)["statusCode"], 1078);
  EXPECT_EQ(Open(Ann, 1), 1078) << "not before the end";

  Backend->RunCommand("end team_progressive");
  Engine::SkipSteppedClock(61);
  // After the end the answer turns from the new team to the old one, whose score of 70 or more
  // opens her chest.
  const JsonValue over = Event(Ann);
  EXPECT_GE(*over["teamScore"].AsWhole(), 70);
  EXPECT_EQ(over["userStatus"], "rewarded");
  EXPECT_EQ(Open(Ann, 1), 0);
}

}  // namespace
