/*
 * Checks how the team battle manager turns leaderboard answers into a state, sends earned maps and
 * pays rewards when answers get lost, are refused or make no sense. The first group scripts the
 * backend: a test sets handlers by request name, triggers a fetch, push or claim, runs the world
 * for a moment and compares state, save data, dialogs or gold. The second group plays battles kept
 * by a server, closing and reopening the game between steps, and once by taps on the screens. A
 * scripted handler stays set until it is replaced, so the order of handlers and fetches matters.
 */
#include "engine/base/Text.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/team_battle/TeamBattleEventManager.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "social/TeamFixture.h"
#include "support/LiveEventTest.h"
#include "support/ShowsScreen.h"

using Battle = TeamBattleEventManager;
using BattleState = TeamBattleEventState;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The manager with a scripted backend. The player is "me" in the team "t1".
class TeamBattleManagerTest : public TeamFixture {
 protected:
  TeamBattleManagerTest() {
    Enter();
    World->Run(1);
    Manager = &Object::New("battle").Add<Battle>();
    Object::New("claims").Add<ClaimManager>();
    Battle::CheckUnlock();
    // Dialogs opened during the setup are dropped, so a test that counts them starts from zero.
    Dialogs.clear();
  }

  // Installs the answer as the handler, asks for data and gives the world 0.1 seconds to deliver
  // it before reading the state. The handler remains afterwards, so a fetch that the manager
  // starts by itself gets the same answer until a test replaces it.
  BattleState Fetch(const std::string& answer) {  // empty: none arrives
    Backend.Handle("teamBattleLeaderboards", [answer](const Engine::JsonValue&) {
      return answer.empty() ? Engine::JsonValue() : Engine::JsonValue(answer);
    });
    Manager->GetDataFromBackend(true, {});
    World->Run(0.1);
    return Manager->EventState();
  }
  // An answer in which the player has these maps, in the running or the previous battle.
  static std::string Running(const std::string& id, const char* status, int maps, int secondsLeft = 1000) {
    // The player's team t1 stands second behind t9, and the player is listed third behind 50 and
    // 30 maps. Keep the maps passed in below 30, or the order of the rows no longer fits their
    // counts.
    return Format(R"({"statusCode": 0, "available": true, "eventID": "{}", "userStatus": "{}", "remainingTime": {},
      "teamScore": 90, "groupLeaderboard": [{"tID": "t9", "map": 99}, {"tID": "t1", "map": 90}],
      "teamUserleaderboard": [{"userID": "boss", "map": 50}, {"userID": "mate", "map": 30}, {"userID": "me", "map": {}}]})",
                  id, status, secondsLeft, maps);
  }
  // Maps that are saved on the device but not yet known to have been counted by the backend.
  static int Unsent() { return EventSystemSaveData::GetEarnedEventScore(KnotwellEventType::TeamBattleEvent); }

  // Belongs to its engine object. A test that destroys the object has to set this again before it
  // calls Fetch.
  Battle* Manager = nullptr;
};

TEST_F(TeamBattleManagerTest, TheFirstRuleThatFitsDecidesTheState) {
  struct Row {
    const char* answer;
    BattleState state;
    bool earnsMaps = false;
  };
  const char* waitingPrevious = R"("prev": {"eventID": "a", "userStatus": "rewarded"})";
  // The rows share one manager and run in this order, so a state left by one row must not leak
  // into the next. A waiting previous reward does not hide a joined battle that still runs, but it
  // comes before the current reward: "rewarded" with {prev} gives HasRewardFromPrevious, while a
  // previous battle that is "finished" leaves HasRewardFromCurrent.
  const Row rows[] = {
      {R"("userStatus": "notJoined", "remainingTime": 9)", BattleState::NotStarted, true},
      {R"("userStatus": "notJoined", "remainingRewardedTime": 9)", BattleState::Unavailable},
      {R"("userStatus": "joined", "remainingTime": 9, {prev})", BattleState::Started, true},
      {R"("userStatus": "joined", "remainingRewardedTime": 9)", BattleState::Started, true},
      {R"("userStatus": "joined")", BattleState::Unavailable},
      {R"("userStatus": "notRewarded", {prev})", BattleState::Ended},
      {R"("userStatus": "finished", "remainingTime": 9)", BattleState::Ended},
      {R"("userStatus": "rewarded", {prev})", BattleState::HasRewardFromPrevious},
      {R"("userStatus": "", "remainingTime": 9, {prev})", BattleState::HasRewardFromPrevious, true},
      {R"("userStatus": "rewarded", "prev": {"userStatus": "finished"})", BattleState::HasRewardFromCurrent},
      {R"("userStatus": "rewarded", "remainingRewardedTime": 9)", BattleState::HasRewardFromCurrent},
      {R"("userStatus": "new")", BattleState::Unavailable},
      {R"("statusCode": 1050, "userStatus": "joined", "remainingTime": 9)", BattleState::Started, true},
      {R"("available": false, "statusCode": 1045, "remainingTime": 9)", BattleState::HasNoTeam},
      {R"("available": false, "statusCode": 1076, "minTeamUserCount": 7)", BattleState::NotEnoughMember},
      {R"("available": false, "statusCode": 0, "userStatus": "joined", "remainingTime": 9)", BattleState::Unavailable}};
  for (const Row& row : rows) {
    // A row may repeat a key of the common part, such as "available" or "statusCode". The row's
    // text comes last, and the expected states rely on the later value winning.
    const std::string fields = Engine::Replace(row.answer, "{prev}", waitingPrevious);
    EXPECT_EQ(Fetch(R"({"statusCode": 0, "available": true, "eventID": "b", )" + fields + "}"), row.state) << fields;
    EXPECT_EQ(Manager->CanEarnMaps(), row.earnsMaps) << fields;
    EXPECT_EQ(EventSystemSaveData::GetHasJoined(KnotwellEventType::TeamBattleEvent), row.earnsMaps) << fields;
  }
  // The 7 came with the 1076 row. The row after it has no such field and must not reset the
  // number.
  EXPECT_EQ(Manager->MinTeamUserCount(), 7);
  // The table ended in Unavailable, so a started battle is needed here to see that the next
  // failure keeps the state.
  Fetch(Running("b", "joined", 4));
  EXPECT_EQ(Fetch(R"({"statusCode": 1061, "available": true})"), BattleState::Started)
      << "this failure changes nothing";
  // Getting no answer at all does change the state, unlike the failure code above.
  EXPECT_EQ(Fetch(""), BattleState::Unavailable);
}

TEST_F(TeamBattleManagerTest, EachResultIsReportedOnceWithItsRanks) {
  RecordedAnalytics analytics;
  // Clears the record after reading it, so a call returns only the results reported since the call
  // before.
  const auto reports = [&] {
    std::vector<std::string> results;
    for (const Engine::JsonValue& event : analytics.Named("social"))
      if (event["reason"] == "finish")
        results.push_back(Format("{} {} {} {}", *event["team_id"].AsText(), *event["team_ranking"].AsWhole(),
                                 *event["personal_ranking"].AsWhole(), *event["personal_map_count"].AsWhole()));
    analytics.Clear();
    return results;
  };
  Fetch(Running("a", "joined", 12));
  EXPECT_THAT(reports(), IsEmpty());
  Fetch(Running("a", "rewarded", 14, 0));
  // Team t1 is second, the player is third, and the 14 maps are those of the final answer, not the
  // 12 seen while the battle ran.
  EXPECT_THAT(reports(), ElementsAre("a 2 3 14"));
  // The same result comes back after a failed fetch and again with a new manager. It must not be
  // reported a second time, so the mark for it has to outlive the manager object.
  Fetch("");
  Fetch(Running("a", "rewarded", 14, 0));
  Manager->GetObject().DestroyNow();
  Manager = &Object::New("restarted").Add<Battle>();
  Fetch(Running("a", "rewarded", 14, 0));
  EXPECT_THAT(reports(), IsEmpty());
  // This answer has no leaderboards. Zeros are expected rather than the 2, 3 and 14 kept from
  // battle "a".
  Fetch(R"({"statusCode": 0, "available": true, "eventID": "b", "userStatus": "notRewarded"})");
  EXPECT_THAT(reports(), ElementsAre("b 0 0 0")) << "the ranks of the battle before do not count here";
}

TEST_F(TeamBattleManagerTest, APushWithoutAnAnswerCountsOnceAndLostMapsAreTold) {
  Fetch(Running("a", "joined", 10));
  std::vector<int> pushes;
  int counted = 10;
  // Reads the counter by reference, so a fetch after a push shows what the backend has counted by
  // then.
  Backend.Handle("teamBattleLeaderboards", [&](const Engine::JsonValue&) { return Running("a", "joined", counted); });
  // Without isCounted the request fails before the backend adds the maps; a null answer alone
  // means that they were added but the reply got lost. Both look the same to the manager until it
  // fetches. The handler outlives this call, so it copies the two parameters instead of referring
  // to them.
  const auto push = [&](int maps, const char* answer, bool isCounted = true) {
    Backend.Handle("teamBattleSetMap", [&, answer, isCounted](const Engine::JsonValue& variables) {
      pushes.push_back(static_cast<int>(*variables["map"].AsWhole()));
      if (isCounted) counted += pushes.back();
      return answer ? Engine::JsonValue(answer) : Engine::JsonValue();
    });
    Manager->EarnMaps(maps);
    World->Run(0.3);
    return Unsent();
  };
  constexpr const char* accepted = R"({"statusCode": 0, "lastTeamScore": 95})";
  // The backend starts at 10 and goes to 12 here. The next 3 are not counted and stay unsent. With
  // 3 more, 6 are sent and the count becomes 18; no reply comes, but 18 is 12 plus 6, so nothing
  // may be left to send. The last push must therefore carry 1, not 7.
  EXPECT_EQ(push(2, accepted), 0);
  EXPECT_EQ(push(3, nullptr, false), 3);
  EXPECT_EQ(push(3, nullptr), 0) << "the fetch after it shows that all six were counted";
  EXPECT_EQ(push(1, accepted), 0);
  EXPECT_THAT(pushes, ElementsAre(2, 3, 6, 1));

  // A refused push keeps its 4 maps and opens no dialog while battle "a" is still the known one.
  // They are dropped, and the player is told once, when the fetch brings battle "b".
  EXPECT_EQ(push(4, R"({"statusCode": 1078})", false), 4);
  EXPECT_THAT(Dialogs, IsEmpty());
  GameStatus::CurrentGameState = GameState::Menu;
  Fetch(Running("b", "notJoined", 0));
  EXPECT_EQ(Unsent(), 0) << "the next battle begins without them";
  World->Run(0.1);
  EXPECT_EQ(Dialogs.size(), 1u);
}

// The player has moved to another team, which even fights in the same group.
TEST_F(TeamBattleManagerTest, AClaimWithoutAGoodAnswerAlsoRestoresTheRewardOfAFormerTeam) {
  // The teamScore of 90 matches t5 in second place, not the player's present team t1 with 80. The
  // reward due is therefore 600 for the team's rank plus 7 for the player's, 607 in total; the
  // rank of t1 would give 407.
  const auto battle = [](const std::string& id, const char* status) {
    return Format(R"({"statusCode": 0, "available": true, "eventID": "{}", "userStatus": "{}", "teamScore": 90,
      "groupLeaderboard": [{"tID": "t9", "map": 99}, {"tID": "t5", "map": 90}, {"tID": "t1", "map": 80}],
      "teamUserleaderboard": [{"userID": "me", "map": 50}],
      "leaderboardRewards": [{"rank": 1, "reward": "coin", "count": 1000}, {"rank": 2, "reward": "coin", "count": 600},
                             {"rank": 3, "reward": "coin", "count": 400}],
      "userRankRewards": [{"rank": 1, "reward": "coin", "count": 7}]})",
                  id, status);
  };
  // Builds a reply with the given number of equal team rewards, with a comma after each row but
  // the last.
  const auto paid = [](int count, int rows) {
    std::string rewards;
    for (; rows > 0; --rows)
      rewards += Format(R"({"rank": 2, "reward": "coin", "count": {}}{})", count, rows > 1 ? "," : "");
    return Format(R"({"statusCode": 0, "leaderboardRewards": [{}],
      "userRankRewards": [{"rank": 1, "reward": "coin", "count": 7}]})",
                  rewards);
  };
  GameStatus::CurrentGameState = GameState::Menu;
  int gold = 0;
  Signals::Get<RequestCollectGold>().AddListener(
      this, [&](int amount, const std::optional<DiffInfo>&, bool) { gold += amount; });
  // No reply, an empty object, broken text, a wrong type, an unknown code, missing rewards, a
  // negative amount, a huge one and far too many rows. None of them may decide the amount: the 607
  // has to come from the tables fetched before the claim.
  const std::string answers[] = {"",
                                 "{}",
                                 "]}",
                                 R"({"statusCode": "seven"})",
                                 R"({"statusCode": 2147483647})",
                                 R"({"statusCode": 0})",
                                 paid(-600, 1),
                                 paid(2'000'000'000, 1),
                                 paid(600, 10'000)};
  for (const std::string& answer : answers) {
    // The position in the array gives each round its own battle, so a reward paid in one round
    // cannot affect the next. The loop must go by reference, since a copy would have no position
    // in the array.
    const std::string id = Format("battle {}", &answer - answers);
    ASSERT_EQ(Fetch(battle(id, "rewarded")), BattleState::HasRewardFromCurrent);
    Backend.Handle("teamBattleGetReward", [answer](const Engine::JsonValue&) {
      return answer.empty() ? Engine::JsonValue() : Engine::JsonValue(answer);
    });
    // Has to come after Fetch, which sets its own handler for the same request. The claim then
    // finds "finished" when it asks again, which shows that the reward was collected.
    Backend.Answer("teamBattleLeaderboards", battle(id, "finished"));  // it had been paid
    gold = 0;
    Manager->ClaimRewards({});
    World->Run(1);
    EXPECT_EQ(gold, 607) << answer.substr(0, 200);
  }
  EXPECT_EQ(TakeErrors().size(), 2u) << "two answers cannot be read";

  gold = 0;
  ASSERT_EQ(Fetch(battle("last", "rewarded")), BattleState::HasRewardFromCurrent);
  // With the leaderboards silent too, the claim can neither be confirmed nor ruled out. It has to
  // stay open until the later fetch reports "finished", and only then is the 607 paid.
  for (const char* field : {"teamBattleGetReward", "teamBattleLeaderboards"})
    Backend.Handle(field, [](const Engine::JsonValue&) { return Engine::JsonValue(); });
  Manager->ClaimRewards({});
  World->Run(1);
  EXPECT_EQ(gold, 0) << "the connection is gone, so nobody knows";
  Fetch(battle("last", "finished"));  // it had been paid
  World->Run(10);
  EXPECT_EQ(gold, 607);
}

// The request does not name the battle, so the backend would pay the next one.
TEST_F(TeamBattleManagerTest, ARewardThatAnotherDeviceHasCollectedDoesNotUseUpTheNextOne) {
  const auto waiting = [](const char* id) {
    return Format(
        R"({"statusCode": 0, "available": true, "eventID": "c", "prev": {"eventID": "{}", "userStatus": "rewarded"}})",
        id);
  };
  int requests = 0;
  // Counts the reward requests that go out. The first gets no reply and later ones succeed.
  Backend.Handle("teamBattleGetReward", [&requests](const Engine::JsonValue&) {
    return ++requests == 1 ? Engine::JsonValue() : Engine::JsonValue(R"({"statusCode": 0})");
  });
  ASSERT_EQ(Fetch(waiting("a")), BattleState::HasRewardFromPrevious);
  // The manager still believes that the reward of "a" waits, while the backend has moved on to
  // "b".
  Backend.Answer("teamBattleLeaderboards", waiting("b"));
  // The first claim must notice the change before asking for a reward, so no request goes out. The
  // second is for "b": its first request gets no reply, "b" is still waiting, and one repeat makes
  // 2.
  for (const int expected : {0, 2}) {  // one without an answer is repeated at once
    Manager->ClaimRewards({});
    World->Run(0.5);
    EXPECT_EQ(requests, expected);
  }
}

TEST_F(TeamBattleManagerTest, AnEndWithoutARewardIsShownOnce) {
  // The popup that opens by itself and the button in the main menu must agree on whether there is
  // something to show.
  const auto isOffered = [&] {
    EXPECT_EQ(Manager->CanShowAutoPopup(), Manager->CanShowInMainMenu(EventButtonShowType::Normal));
    return Manager->CanShowAutoPopup();
  };
  ASSERT_EQ(Fetch(Running("a", "notRewarded", 3, 0)), BattleState::Ended);
  EXPECT_TRUE(isOffered());
  Manager->MarkResultAsSeen();
  EXPECT_FALSE(isOffered());
  // Having seen one result must not hide that of the next battle.
  Fetch(Running("b", "notRewarded", 3, 0));
  EXPECT_TRUE(isOffered());
}

TEST_F(TeamBattleManagerTest, TheWinThatUnlocksTheBattleFindsNoMaps) {
  // The constructor has already run the unlock check, so the flag is reset to let a win unlock the
  // battle.
  TeamBattleEventSaveData::_unlocked = false;
  Fetch(Running("a", "joined", 10));
  for (const int level : {21, 22, 23}) {  // reached by the win
    // The level is raised before the signal, so listeners see the new one. Level 21 leaves the
    // battle locked, the win reaching 22 unlocks it without earning a map, and the win reaching 23
    // earns the first.
    GlobalSaveData::_level = level;
    Signals::Get<LevelFinished>().Dispatch(true);
    World->Run(0.1);
    EXPECT_EQ(TeamBattleEventSaveData::_unlocked, level >= 22) << level;
    EXPECT_EQ(Unsent(), level >= 23 ? 1 : 0) << level;
  }
}

// Battles on the server that players have.
class TeamBattleTest : public LiveEventTest {
 protected:
  // Ends the process without saving and opens the game again.
  bool Reopen(double daysLater = 0) {
    // The shift is added to the current time, so jumps add up over a test: 0.1 is 8640 seconds
    // further on. Only what has been saved before the call is there afterwards.
    if (!BeginLiveAt(Time::Utc() + std::chrono::seconds(static_cast<int>(daysLater * 86400)))) return false;
    World->Run(6);
    return true;
  }
  bool BeginAtLevel60() {
    if (!RestartLiveAt(Day(11))) return false;  // on which a battle begins
    Do("debug level 60");
    // Reopen does not save, so without this the level set just now would be lost.
    SaveManager::SaveAll();
    return Reopen();
  }
  void Fetch() {
    Battle::Instance()->GetDataFromBackend(true, {});
    World->Run(3);
  }
  static BattleState Now() { return Battle::Instance()->EventState(); }
  static int Maps() { return Battle::Instance()->IndividualProgress(); }
};

TEST_F(TeamBattleTest, TwoBattlesInARowWithTheGameClosedAtEveryStage) {
  ASSERT_TRUE(BeginAtLevel60());
  ASSERT_EQ(Now(), BattleState::HasNoTeam);
  ASSERT_TRUE(JoinTeam());
  ASSERT_EQ(Now(), BattleState::NotStarted);
  ASSERT_TRUE(Reopen());
  ASSERT_EQ(Now(), BattleState::NotStarted);

  Do("debug battle-maps 300");
  World->Run(3);
  ASSERT_EQ(Now(), BattleState::Started);
  // The server counts these maps but its reply never arrives. After reopening, the total must be
  // 300 plus 7; sending the 7 again without checking would make 314.
  Do("debug server answer teamBattleSetMap lost");
  Do("debug battle-maps 7");
  World->Run(1);  // the answer is still awaited
  ASSERT_TRUE(Reopen(0.1));
  World->Run(70);
  EXPECT_EQ(Maps(), 307) << "counted once, though the answer was lost";
  // This time the server refuses the push, so the map has to be kept over the restart and sent
  // again, which makes 308.
  Do("debug server answer teamBattleSetMap 503");
  Do("debug battle-maps 1");
  World->Run(2);
  ASSERT_TRUE(Reopen(0.1));
  World->Run(70);
  EXPECT_EQ(Maps(), 308) << "sent again, though the game was closed";

  ASSERT_TRUE(Reopen(4));
  ASSERT_EQ(Now(), BattleState::HasRewardFromCurrent);
  const int rank = Battle::Instance()->TeamRank();
  // By now the next battle runs, so the rank and the 308 maps must be those of the previous battle
  // for as long as its reward waits.
  ASSERT_TRUE(Reopen(10));
  ASSERT_EQ(Now(), BattleState::HasRewardFromPrevious);
  EXPECT_EQ(Battle::Instance()->TeamRank(), rank);
  EXPECT_EQ(Maps(), 308);
  // These count for the running battle although the manager still shows the previous one. They
  // appear as 400 once the old reward is claimed.
  Do("debug battle-maps 400");  // for the battle that runs
  World->Run(3);
  ASSERT_TRUE(Reopen());

  std::vector<bool> claims;
  // Three claims are made, but the callback reports twice: true for the first, nothing for the
  // second because the game is closed while it waits, and false for the third, when no reward is
  // left.
  const auto claim = [&](double seconds = 1) {
    Battle::Instance()->ClaimRewards({this, [&](bool isPaid) { claims.push_back(isPaid); }});
    World->Run(seconds);
  };
  const auto blasters = [] { return GlobalSaveData::ColorBlasterBooster.boosterCount; };
  const int before = blasters();
  Do("debug server answer teamBattleGetReward lost");
  claim(12);
  EXPECT_EQ(blasters(), before + 2) << "the fetch after it tells that it was paid";
  ASSERT_TRUE(Reopen());
  ASSERT_EQ(Now(), BattleState::Started);
  EXPECT_EQ(Maps(), 400);
  ASSERT_TRUE(Reopen(4));
  ASSERT_EQ(Now(), BattleState::HasRewardFromCurrent);
  // The reply is lost and the game closes one second later. The reopened game must still hand over
  // the two blasters, so the total is 4 above the start: 2 for each battle.
  Do("debug server answer teamBattleGetReward lost");
  claim();
  ASSERT_TRUE(Reopen()) << "during the claim";
  EXPECT_EQ(Now(), BattleState::Ended);
  EXPECT_EQ(blasters(), before + 4);
  EXPECT_FALSE(Battle::Instance()->CanShowInMainMenu(EventButtonShowType::Normal)) << "the result was seen";
  claim();
  // Neither the claim that failed nor another start may pay the second battle again.
  ASSERT_TRUE(Reopen());
  EXPECT_EQ(blasters(), before + 4);
  EXPECT_THAT(claims, ElementsAre(true, false));
}

TEST_F(TeamBattleTest, PlayedByTouchesFromFindingATeamToTheReward) {
  ShowsScreen("TeamBattleEventInfoPopup");
  ShowsScreen("TeamBattleEventPopup");
  // Set before the game begins, so the other events are out of the way from the first start on.
  SetRemote("ProgressiveEventStartLevel", "1000");  // no rewards and popups of others
  SetRemote("JourneyPassIsActive", "false");
  SetRemote("TeamProgressiveEventIsActive", "false");
  ASSERT_TRUE(BeginAtLevel60());
  // Without a team the button leads to the popup whose "continue" starts the way into one. After
  // joining, the same button opens the popup with "play", which leads to a level.
  Do("tap TeamBattleButton");
  ASSERT_TRUE(WaitFor("TeamBattleEventInfoPopup"));
  Do("tap TeamBattleEventInfoPopup/popup/content/continue");
  ASSERT_TRUE(JoinTeam());
  Do("tap tabs/tab2");
  World->Run(1);
  Do("tap TeamBattleButton");
  ASSERT_TRUE(WaitFor("TeamBattleEventInfoPopup"));
  Do("tap TeamBattleEventInfoPopup/popup/content/play");
  World->Run(1);
  Do("tap confirm");
  ASSERT_TRUE(WaitForTurn());
  Do("debug win");
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60));
  ASSERT_TRUE(LeaveSuccessPanel());
  World->Run(10);
  // One won level is worth one map.
  EXPECT_EQ(Maps(), 1);

  Engine::SkipSteppedClock(2 * 86400);  // the others have found more by then
  World->Run(1);
  // Skipping the clock alone does not bring the new scores of the others; the manager has to ask
  // for them.
  Fetch();
  Do("tap TeamBattleButton");
  ASSERT_TRUE(WaitFor("TeamBattleEventPopup"));
  Do("tap TeamBattleEventPopup/popup/content/myTeam");
  World->Run(1);
  Do("tap members/pinned");  // the player's row, which is further down
  Do("tap TeamBattleEventPopup/popup/close");
  Do("debug battle-maps 500");
  World->Run(3);

  // The result opens by itself after the next level.
  Do("debug server end team_battle");
  // The battle was ended on the server, so the manager must learn of it before the win below can
  // bring up the result.
  Fetch();
  // Taken before the reward is claimed, so that the two blasters can be told from those the player
  // already had.
  const int blasters = GlobalSaveData::ColorBlasterBooster.boosterCount;
  ASSERT_TRUE(WinLevel());
  ASSERT_TRUE(WaitFor("TeamBattleEventPopup"));
  Do("tap TeamBattleEventPopup/popup/content/claim/button");
  EXPECT_TRUE(CollectRewardPopup());
  EXPECT_EQ(GlobalSaveData::ColorBlasterBooster.boosterCount, blasters + 2);
  World->Run(5);
  EXPECT_EQ(Now(), BattleState::Ended);
}

}  // namespace
