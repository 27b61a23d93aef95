// The states of the team's progressive event, with a scripted backend.
#include "app/game/GameManager.h"
#include "engine/assets/Templates.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/team_progressive/TeamProgressiveEventManager.h"
#include "foundation/signals/ResourceSignals.h"
#include "sdk/core/util/UserUtils.h"
#include "support/FakeBackend.h"
#include "support/GameTest.h"

using State = TeamProgressiveEventState;

namespace {

// Each test scripts the backend's answers, fetches them into a manager of its own and checks what
// the manager makes of them. Deriving from Tracked lets the fixture itself own the callbacks it
// hands out.
class TeamProgressiveStateTest : public GameTest, public Tracked {
 protected:
  // The user id has to be the "me" of the leaderboard in Event(), or the manager would not find
  // the player's own pins. The connection is awaited, for five seconds at most, before the manager
  // is created.
  TeamProgressiveStateTest() {
    UserUtils::SetConstantUserId("me");
    GlobalSaveData::_level = 40;
    TeamProgressiveEventSaveData::_unlocked = true;
    World->RunUntil([] { return MarketingSDK::IsConnectedToInternet(); }, 5);
    Manager = Engine::Templates::Find("managers/team_progressive")->Copy().Get<TeamProgressiveEventManager>();
  }

  // The chests open at 10, 20 and 30 pins.
  static std::string Event(int teamScore, int ownPins, const std::string& opened, const std::string& rest = {}) {
    // The result is a list of fields without outer braces, so that it fits both the current event
    // and "prev". Format fills the pairs {} and leaves other braces alone: {{}} becomes the opened
    // chests within braces. A value for rest must begin with a comma.
    return Format(R"("teamScore": {}, "leaderboardUsers": [{"userID": "mate", "pin": 9}, {"userID": "me", "pin": {}}],
      "chestCollect": {{}}{})",
                  teamScore, ownPins, opened, rest);
  }
  // The current event is always "8", and the previous one, if given, is "7". Chest and rank
  // rewards stand outside the event's own fields and serve both. With secondsLeft at 0 the event
  // is over; with secondsOfRewards at 0 as well, its results are still pending.
  static std::string Answer(int secondsLeft, int secondsOfRewards, const std::string& event,
                            const std::string& previous = {}) {
    return Format(R"({"eventID": "8", "statusCode": 0, "userEventStatus": "valid", "remainingTime": {},
      "remainingRewardedTime": {}, "chestRewards": [
        {"chest": 1, "target": 10, "rewards": [{"reward": "coin", "count": 50}]},
        {"chest": 2, "target": 20, "rewards": [{"reward": "coin", "count": 100}]},
        {"chest": 3, "target": 30, "rewards": [{"reward": "coin", "count": 200}]}],
      "leaderboardRewards": [{"rank": 1, "reward": "coin", "count": 500}, {"rank": 2, "reward": "coin", "count": 300}],
      {}{}})",
                  secondsLeft, secondsOfRewards, event,
                  previous.empty() ? "" : Format(R"(, "prev": {"eventID": "7", {}})", previous));
  }
  // The scripted backend answers quickly, so a tenth of a second is enough for the new state to be
  // in place.
  void Fetch() {
    Manager->GetDataFromBackend(true, {});
    World->Run(0.1);
  }

  FakeBackend Backend;
  Ref<TeamProgressiveEventManager> Manager;
};

// Rewards of the previous event come first, then the end of the current one with its results and
// rewards, and last the running event. Several cases fit more than one rule, which is what fixes
// this order.
TEST_F(TeamProgressiveStateTest, TheFirstRuleThatFitsDecides) {
  const std::string allOpen = R"("chest_1": true, "chest_2": true, "chest_3": true)";
  const std::string owed = R"(, "userStatus": "rewarded")";
  // With 15 points the first chest is open to the team and not yet collected. While the event runs
  // this does not change the state; once it is over, the same data means a reward.
  const std::string running = Event(15, 4, "");
  // A chest is owed if the team reached its target, it is unopened and the player has pins of his
  // own: 10 points with 4 pins owe chest 1, 10 points with 0 pins owe nothing. In the rank cases
  // the team has only 5 points, so just "rewarded" can decide. Being joined depends on the current
  // event alone, even while the previous one owes something.
  const struct {
    const char* Name;
    std::string Answer;
    State Expected;
    bool IsJoined;  // unsent pins are kept
  } cases[] = {
      {"no event", R"({"statusCode": 0})", State::Unavailable, false},
      {"previous rank", Answer(50, 500, running, Event(5, 4, "", owed)), State::HasRewardFromPrevious, true},
      {"previous chest", Answer(50, 500, running, Event(10, 4, "")), State::HasRewardFromPrevious, true},
      {"previous rank, and the event is over", Answer(0, 500, running, Event(5, 4, "", owed)),
       State::HasRewardFromPrevious, false},
      {"previous chest of others", Answer(50, 500, running, Event(10, 0, "")), State::Started, true},
      {"previous one is settled", Answer(50, 500, running, Event(30, 4, allOpen)), State::Started, true},
      {"current rank", Answer(0, 500, Event(5, 4, "", owed)), State::HasRewardFromCurrent, false},
      {"results pending", Answer(0, 0, running), State::WaitingForResults, false},
      {"ended with a chest", Answer(0, 500, running), State::HasRewardFromCurrent, false},
      {"ended", Answer(0, 500, Event(15, 4, R"("chest_1": true)")), State::Ended, false},
      {"ended without own pins", Answer(0, 500, Event(15, 0, "")), State::Ended, false},
      {"running", Answer(50, 500, running), State::Started, true},
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Name);
    // Every case starts as joined with 3 unsent pins, because a case in which the event is over
    // clears both.
    EventSystemSaveData::SetHasJoined(KnotwellEventType::TeamProgressiveEvent, true);
    EventSystemSaveData::SetEarnedEventScore(KnotwellEventType::TeamProgressiveEvent, 3);
    Backend.Answer("teamProgressiveEventLeaderboard", each.Answer);
    Fetch();
    EXPECT_EQ(Manager->EventState(), each.Expected);
    EXPECT_EQ(EventSystemSaveData::GetHasJoined(KnotwellEventType::TeamProgressiveEvent), each.IsJoined);
    EXPECT_EQ(EventSystemSaveData::GetEarnedEventScore(KnotwellEventType::TeamProgressiveEvent), each.IsJoined ? 3 : 0);
    // An owed reward changes the priority from 1004 to 502, whichever of the two events owes it.
    const bool isOwed = each.Expected == State::HasRewardFromPrevious || each.Expected == State::HasRewardFromCurrent;
    EXPECT_EQ(Manager->GetEventPriority(), isOwed ? 502 : 1004);
  }

  // Failures tell nothing about the event.
  const struct {
    const char* Answer;
    State Expected;
  } failures[] = {{R"({"statusCode": 1045})", State::HasNoTeam},
                  {R"({"statusCode": 1076})", State::NotStarted},
                  {R"({"statusCode": 1055, "eventID": "9"})", State::NotStarted}};
  // These start from the last case above, a running event "8" with the player joined. A failure
  // changes the state only: the id stays "8" even when the answer names "9", and the player stays
  // joined.
  for (const auto& each : failures) {
    Backend.Answer("teamProgressiveEventLeaderboard", each.Answer);
    Fetch();
    EXPECT_EQ(Manager->EventState(), each.Expected) << each.Answer;
    EXPECT_EQ(Manager->EventData().eventID, "8");
    EXPECT_TRUE(EventSystemSaveData::GetHasJoined(KnotwellEventType::TeamProgressiveEvent));
  }
}

TEST_F(TeamProgressiveStateTest, TheValuesAreThoseOfTheEventThatOwesSomething) {
  // The previous event has 30 points and three unopened chests, but the player has no pins in it,
  // so it owes nothing and the values come from the current one. Its 29 points pass the targets 10
  // and 20 but not 30, which makes step 2.
  Backend.Answer("teamProgressiveEventLeaderboard",
                 Answer(50, 500, Event(29, 12, R"("chest_1": true)"), Event(30, 0, "")));
  Fetch();
  EXPECT_EQ(Manager->Step(), 2);
  EXPECT_EQ(Manager->Progress(), 29);
  EXPECT_EQ(Manager->IndividualProgress(), 12);
  // The rank is the place in the list, not a comparison of pins: "me" comes second although 12 is
  // more than the 9 of "mate".
  EXPECT_EQ(Manager->PlayerRank(), 2);
  EXPECT_TRUE(Manager->IsStepClaimed(1));
  EXPECT_FALSE(Manager->IsStepClaimed(2));
  EXPECT_EQ(Manager->GetRewardTypeAndCount(2).Amount, 300);
  // There are rewards for two ranks only; a rank beyond them gives an amount of 0 instead of
  // failing.
  EXPECT_EQ(Manager->GetRewardTypeAndCount(3).Amount, 0);

  // Now the player has 2 pins in the previous event and its chests 1 and 3 are unopened, so all
  // values switch to it. Chest 1 counts as unclaimed although it is opened in the current event,
  // and a chest 4 that does not exist is simply not claimed.
  Backend.Answer("teamProgressiveEventLeaderboard",
                 Answer(50, 500, Event(29, 12, R"("chest_1": true)"), Event(30, 2, R"("chest_2": true)")));
  Fetch();
  EXPECT_EQ(Manager->Step(), 3);
  EXPECT_EQ(Manager->Progress(), 30);
  EXPECT_EQ(Manager->IndividualProgress(), 2);
  EXPECT_FALSE(Manager->IsStepClaimed(1));
  EXPECT_TRUE(Manager->IsStepClaimed(2));
  EXPECT_FALSE(Manager->IsStepClaimed(4));
}

// One part is refused, one gets no answer, and the others are granted.
TEST_F(TeamProgressiveStateTest, AClaimOfEverythingReportsOnce) {
  // At 30 points all three chests are owed, together with the reward for rank 2.
  Backend.Answer("teamProgressiveEventLeaderboard", Answer(0, 500, Event(30, 4, "", R"(, "userStatus": "rewarded")")));
  Fetch();
  Backend.Answer("teamProgressiveEventGetReward", R"({"statusCode": 0})");
  // Chest 1 is granted, chest 2 is refused and the empty value for chest 3 means that no answer
  // comes. The claim must still end, and report true once for all parts together.
  Backend.Handle("teamProgressiveEventGetChest", [](const Engine::JsonValue& variables) -> Engine::JsonValue {
    if (variables["chest"] == 2) return R"({"statusCode": 1078})";
    if (variables["chest"] == 3) return {};
    return R"({"statusCode": 0})";
  });
  GameManager::CurrentGameState = GameState::Menu;
  std::vector<bool> reports;
  int gold = 0;
  Signals::Get<RequestCollectGold>().AddListener(
      this, [&](int amount, const std::optional<DiffInfo>&, bool) { gold += amount; });
  Manager->ClaimIndividualReward({this, [&](bool isGranted) { reports.push_back(isGranted); }});
  World->Run(1);
  EXPECT_THAT(reports, testing::ElementsAre(true));
  // Chest 1 gives 50 and rank 2 gives 300; the 100 and 200 of the failed chests must not be paid.
  EXPECT_EQ(gold, 50 + 300);
}

// The request does not name the event, so the backend would pay the next one.
TEST_F(TeamProgressiveStateTest, ARewardThatAnotherDeviceHasCollectedDoesNotUseUpTheNextOne) {
  // Answer() always writes "7" for the previous event, so the id is exchanged in the finished
  // text.
  const auto answerPrevious = [this](const char* id) {
    const std::string owed = Event(5, 4, "", R"(, "userStatus": "rewarded")");
    Backend.Answer(
        "teamProgressiveEventLeaderboard",
        Engine::Replace(Answer(50, 500, Event(5, 4, ""), owed), R"("eventID": "7")", Format(R"("eventID": "{}")", id)));
  };
  int requests = 0;
  Backend.Handle("teamProgressiveEventGetReward", [&requests](const Engine::JsonValue&) {
    ++requests;
    return Engine::JsonValue(R"({"statusCode": 0})");
  });
  answerPrevious("6");
  Fetch();
  answerPrevious("7");
  // The manager knows event "6" when the backend already offers "7". The first claim has to notice
  // the change and send no request; it also brings in "7", so the second claim sends one. The
  // count runs on over both rounds: 0, then 1.
  for (const int expected : {0, 1}) {
    Manager->ClaimIndividualReward({});
    World->Run(1);
    EXPECT_EQ(requests, expected);
  }
}

}  // namespace
