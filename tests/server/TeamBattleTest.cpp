/*
 * Plays a team battle that returns every two weeks, as one player sees it: she collects maps for
 * her team, looks at the boards and claims the rewards. Looking, adding and claiming go through
 * the client's requests, while changing the team works directly on the server. Time passes by
 * skipping a stepped clock. A battle that is over can still be claimed under "prev" once the next
 * one runs, but it has to be looked at first.
 */
#include "server/teams/Teams.h"
#include "support/ServerTest.h"

using Engine::JsonValue;

namespace {

constexpr double BattleDay = 86400;

class TeamBattleServerTest : public ServerTest {
 protected:
  // The Friday on which a battle begins; the next one follows in two weeks.
  TeamBattleServerTest() { Engine::Time::UseSteppedClock(CalendarDay(11)); }

  // The old team is left before the new one is entered, both within one server call.
  void Enter(const std::string& team) {  // none: only leaves
    Server::Call call = Backend->NewCall(Ann.Id, {});
    Backend->Run(call, [&] {
      Server::Teams teams(call);
      if (const std::string old = teams.TeamOf(Ann.Id); !old.empty()) teams.Leave(old, Ann.Id);
      if (!team.empty()) teams.Enter(team, Ann.Id);
    });
  }
  JsonValue Look() { return Ann.Send("mutation TeamBattleEventLeaderboardMutation {teamBattleLeaderboards}"); }
  JsonValue AddMaps(int maps) {
    return Ann.Send("mutation teamBattleSetMap($map: Int!) {teamBattleSetMap(map: $map)}",
                    JsonValue::Members{{"map", maps}});
  }
  JsonValue Claim(bool previous) {
    return Ann.Send("mutation TeamBattleEventGetReward($prev: Boolean!) {teamBattleGetReward(prev: $prev)}",
                    JsonValue::Members{{"prev", previous}});
  }

  Player Ann{*this};
};

TEST_F(TeamBattleServerTest, TheBestOfTheBestTeamGetsBothRewardsAlsoWhileTheNextBattleRuns) {
  Enter("simteam90");
  // Being in the team is not yet taking part: the first maps turn notJoined into joined.
  EXPECT_EQ(Look()["userStatus"], "notJoined");
  EXPECT_EQ(AddMaps(5000)["statusCode"], 0);
  const JsonValue running = Look();
  EXPECT_EQ(running["userStatus"], "joined");
  EXPECT_EQ(running["groupLeaderboard"].Items().size(), 10u);
  EXPECT_EQ(running["groupLeaderboard"].Items().front()["tID"], "simteam90");
  EXPECT_EQ(running["teamUserleaderboard"].Items().front()["userID"], Ann.Id.c_str());
  EXPECT_EQ(running["teamUserleaderboard"].Items().front()["map"], 5000);
  EXPECT_EQ(Claim(false)["statusCode"], 1078) << "the battle is not over";

  // Four days after its start the battle is over; the next one begins after 4 + 10 = 14 days.
  Engine::SkipSteppedClock(4 * BattleDay);
  EXPECT_EQ(Look()["userStatus"], "rewarded");
  EXPECT_EQ(AddMaps(1)["statusCode"], 1078);
  const JsonValue result = Look()["groupLeaderboard"];

  Engine::SkipSteppedClock(10 * BattleDay);
  EXPECT_EQ(AddMaps(5)["statusCode"], 0) << "the waiting reward keeps nobody from the next battle";
  const JsonValue next = Look();
  EXPECT_EQ(next["prev"]["userStatus"], "rewarded");
  EXPECT_EQ(Engine::ToText(next["prev"]["groupLeaderboard"]), Engine::ToText(result)) << "the result stays";
  const JsonValue rewards = Claim(true);
  EXPECT_EQ(rewards["statusCode"], 0);
  EXPECT_EQ(rewards["leaderboardRewards"].Items().front()["rank"], 1);
  EXPECT_EQ(rewards["userRankRewards"].Items().front()["rank"], 1);
  EXPECT_EQ(Claim(true)["statusCode"], 1078);
  EXPECT_EQ(Look()["userStatus"], "joined");
}

TEST_F(TeamBattleServerTest, TheRewardsOfSeveralBattlesWaitAndALateClaimTakesNoneOfThem) {
  Enter("simteam90");
  std::vector<JsonValue> battles;
  // The skip stands in the loop's increment, so it also follows the fourth battle: after 56 days
  // all four lie in the past, none of them claimed.
  for (int i = 0; i < 4; ++i, Engine::SkipSteppedClock(14 * BattleDay)) {
    EXPECT_EQ(AddMaps(5000)["statusCode"], 0);
    battles.push_back(Look()["eventID"]);
  }
  for (const JsonValue& battle : battles) {
    // Look must come before the claim: it shows the oldest battle still unpaid, and a second claim
    // without another look is refused.
    EXPECT_EQ(Look()["prev"]["eventID"], battle);
    EXPECT_EQ(Claim(true)["statusCode"], 0);
    EXPECT_EQ(Claim(true)["statusCode"], 1078) << "the game has not shown the next one";
  }
  EXPECT_EQ(Look()["prev"]["userStatus"], "finished");
}

TEST_F(TeamBattleServerTest, WhoChangesTheTeamFinishesTheBattleForTheOldOne) {
  EXPECT_EQ(Look()["statusCode"], 1045);
  EXPECT_EQ(AddMaps(1)["statusCode"], 1045);
  Ann.Send(
      "mutation { teamCreate(name: \"Alone\", description: \"\", logo: \"3\", team_type: \"closed\", required_level: "
      "99) }");
  EXPECT_EQ(Look()["statusCode"], 1076);
  EXPECT_EQ(Look()["available"], false);
  EXPECT_EQ(AddMaps(1)["statusCode"], 1076);

  Enter("simteam90");
  EXPECT_EQ(AddMaps(5000)["statusCode"], 0);
  // Her 5000 maps were for the old team, so in the new one she counts as finished and can add no
  // more.
  Enter("simteam91");
  EXPECT_EQ(Look()["userStatus"], "finished");
  EXPECT_EQ(AddMaps(1)["statusCode"], 1078);
  Enter("");
  EXPECT_EQ(Look()["statusCode"], 1045);
  Engine::SkipSteppedClock(4 * BattleDay);
  Enter("simteam91");
  EXPECT_EQ(Look()["userStatus"], "rewarded") << "the reward has waited for a team";
  // Only four days have passed, so no next battle has begun and the claim is for the current one.
  EXPECT_EQ(Claim(false)["leaderboardRewards"].Items().size(), 1u);
  EXPECT_EQ(Look()["userStatus"], "finished");
}

}  // namespace
