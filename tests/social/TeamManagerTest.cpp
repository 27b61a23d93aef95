/*
 * Drives the team manager through joins, foundations, refreshes and member changes, and checks the
 * signals, dialogs, events, saved values and queries that result. A test scripts the backend,
 * calls the manager and runs the World. Many cases turn on timing: a response is lost, comes late
 * or overlaps another change, and a later refresh has to settle what really happened. Payments and
 * joins must then be recorded once, and an outdated answer must not undo a newer state.
 */
#include "TeamFixture.h"
#include "engine/device/DeviceState.h"
#include "sdk/core/util/TimeManager.h"
#include "social/teams/TeamEventData.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Adds a log of signals in the order they arrive, and helpers for events, open teams and pushed
// messages.
class TeamManagerTest : public TeamFixture {
 protected:
  // The "action reason" of each team event, oldest first.
  std::vector<std::string> Events() const {
    std::vector<std::string> events;
    for (const Engine::JsonValue& event : Analytics.Named("social")) {
      events.push_back(*event["action"].AsText() + " " + *event["reason"].AsText());
      // Reading the events also checks them: a "null" anywhere in the printed event fails the
      // test.
      EXPECT_EQ(ToText(event).find("null"), std::string::npos) << "the service takes no empty members";
    }
    return events;
  }
  template <class Signal>
  void Note(const char* name) {
    // The listener takes no arguments, so a signal that carries one, like the loading panel's
    // flag, needs a listener of its own.
    Signals::Get<Signal>().AddListener(this, [this, name] { Steps.emplace_back(name); });
  }
  // Makes a new object on each call, so repeated joins are recognised by the team id and not by
  // the pointer.
  std::shared_ptr<TeamData> OpenTeam(const std::string& id = "t1") {
    auto team = std::make_shared<TeamData>();
    team->teamId = id;
    team->isOpen = true;
    return team;
  }
  void Send(const std::string& id, const std::string& user, const std::string& type, const std::string& content) {
    Backend.Push("teamMessageSent", Message(id, user, type, content));
    World->Run(0.05);
  }

  std::vector<std::string> Steps;
};

TEST_F(TeamManagerTest, ARefreshUpdatesTheTeamBeforeTheScreensHearOfIt) {
  Signals::Get<RequestChangeTeamLoadingPanelVisibleState>().AddListener(
      this, [this](bool isShown) { Steps.emplace_back(isShown ? "loading" : "loaded"); });
  Note<TeamConnectionStatusUpdated>("connection");
  Note<MyPlayerTeamDataFilled>("filled");
  Note<TeamMyTeamPanelOpenRequested>("open");
  Note<TeamRefreshPanelRequested>("refresh");
  Note<TeamChatMessagesLoaded>("chat");
  // An empty object stands for a chat without messages; it still has to count as loaded.
  Backend.Handle("getTeamMessages", [](const Engine::JsonValue&) { return Engine::JsonValue::EmptyObject(); });
  Enter();
  EXPECT_THAT(Steps, ElementsAre("loading", "loaded", "connection", "filled", "open", "chat"));
  // The backend sent mate, me, boss; sorted by falling level they are boss 90, me 40, mate 30.
  const auto team = TeamManager::MyPlayerTeamData();
  EXPECT_EQ(team->teamPlayerDatas.front()->playerId, "boss");  // by level
  EXPECT_EQ(team->teamPlayerDatas.back()->playerId, "mate");
  EXPECT_EQ(Backend.Subscriptions.size(), 1u);

  Steps.clear();
  Refresh();
  EXPECT_EQ(team, TeamManager::MyPlayerTeamData());  // filled in place
  // The team is known by now, so its panel is refreshed and not opened again.
  EXPECT_THAT(Steps, ElementsAre("loading", "loaded", "connection", "filled", "refresh", "chat"));
}

TEST_F(TeamManagerTest, ARefreshThatIsLockedOfflineOrTooEarlyNeverCallsBack) {
  int calls = 0;
  const Action<> count(this, [&calls] { ++calls; });
  Enter();
  const int queries = CountQueries("getMyTeam");
  // Without force a refresh has to wait. About 14 after the last one it is still refused, and
  // about 16 after it goes through, so the limit lies between the two.
  Teams->UpdateTeamInformation(false, true, count, false);
  World->Run(14);
  Teams->UpdateTeamInformation(false, true, count, false);
  World->Run(0.1);
  EXPECT_EQ(CountQueries("getMyTeam"), queries);
  World->Run(2);
  Teams->UpdateTeamInformation(false, true, count, false);
  World->Run(0.1);
  EXPECT_EQ(CountQueries("getMyTeam"), queries + 1);
  // The two refused calls dropped their callback; the one that counted belongs to the third call.
  EXPECT_EQ(calls, 1);

  Engine::DeviceState::Current().network = Engine::Reachability::None;
  World->Run(3);
  // Force overrides the waiting time but not a missing network or a locked team feature, so
  // neither call below sends a query or calls back.
  Teams->UpdateTeamInformation(false, true, count, true);
  EXPECT_FALSE(Teams->IsConnectionSuccess());
  TeamSaveData::_isTeamUnlocked = false;
  Teams->UpdateTeamInformation(false, true, count, true);
  World->Run(1);
  EXPECT_EQ(CountQueries("getMyTeam"), queries + 1);
  EXPECT_EQ(calls, 1);
}

// Level 20 is too low and level 21 is enough.
TEST_F(TeamManagerTest, TeamsUnlockAtTheirLevelAndFollowTheNetworkFromThenOn) {
  TeamSaveData::_isTeamUnlocked = false;
  GlobalSaveData::_level = 20;
  const int before = CountQueries("getMyTeam");
  TeamManager::CheckForUnlock();
  World->Run(0.1);
  EXPECT_EQ(CountQueries("getMyTeam"), before);
  GlobalSaveData::_level = 21;
  TeamManager::CheckForUnlock();
  // The repeated check must not start a second refresh.
  TeamManager::CheckForUnlock();
  World->Run(0.1);
  EXPECT_EQ(CountQueries("getMyTeam"), before + 1);
  Signals::Get<RequestUpdateTeamInformation>().Dispatch(false, true, {}, true);
  World->Run(0.1);
  // One more query for one signal shows that the manager reacts to it once, though the check ran
  // twice.
  EXPECT_EQ(CountQueries("getMyTeam"), before + 2);
}

TEST_F(TeamManagerTest, ANewTeamIsPaidForOnceEvenIfTheFirstRefreshFails) {
  std::vector<int> spent;
  int founded = 0;
  Signals::Get<RequestSpendGold>().AddListener(this, [&](int gold, const auto&, bool) { spent.push_back(gold); });
  Backend.Answer("getMyTeam", R"({"configs": {"TeamCreateCost": 300}})");
  Refresh();
  Backend.Answer("teamCreate", R"({"statusCode": "0"})");
  // A null value makes the refresh fail, so the manager can't yet see the new team.
  Backend.Handle("getMyTeam", [](const Engine::JsonValue&) { return Engine::JsonValue(); });
  Teams->CreateMyTeam("frog", std::string(25, 'n'), std::string(120, 'd'), true, 50, {this, [&] { ++founded; }});
  World->Run(0.2);
  EXPECT_THAT(spent, IsEmpty());
  // After the failed refresh the cost is the largest int and not the 300 told before. The payment
  // below therefore follows a refresh that tells the price again.
  EXPECT_EQ(Teams->GetTeamCreateCost(), std::numeric_limits<int>::max());
  TakeErrors();

  // Role 2 shows that the player leads this team, which confirms the foundation. The second
  // refresh checks that he isn't charged again.
  Enter(2);
  Refresh();
  EXPECT_THAT(spent, ElementsAre(300));
  EXPECT_EQ(founded, 1);
  EXPECT_THAT(Events(), ElementsAre("create new_team"));
  EXPECT_EQ(CountQueries("teamMessageSend"), 1);  // the notice of joining
  for (const BackendQuery& query : Backend.Queries)
    if (query.JsonKey == "teamCreate") {
      // Long texts are cut before they are sent: 25 letters of the name become 20, and 120 of the
      // description become 80.
      EXPECT_EQ(query.Variables["name"], std::string(20, 'n'));
      EXPECT_EQ(query.Variables["description"], std::string(80, 'd'));
      EXPECT_EQ(query.Variables["team_type"], "open");
    }
}

// After such a refusal it is open whether the change took place, so the manager asks for the
// player's team before it decides.
TEST_F(TeamManagerTest, ALostResponseToAFoundationOrJoinIsSettledByARefresh) {
  std::vector<int> spent;
  Signals::Get<RequestSpendGold>().AddListener(this, [&](int gold, const auto&, bool) { spent.push_back(gold); });
  Backend.Refuse("teamCreate", "Broken");
  Backend.Refuse("teamUserJoin", "Broken");
  const auto create = [this] {
    Teams->CreateMyTeam("frog", "Frogs", "", true, 0, {});
    World->Run(0.2);
  };
  // This answer has a price but no team, so both attempts count as failed and each shows the
  // general error.
  Backend.Answer("getMyTeam", R"({"configs": {"TeamCreateCost": 300}})");
  Refresh();
  create();
  Teams->JoinTeam(OpenTeam());
  World->Run(0.2);
  EXPECT_THAT(Dialogs, ElementsAre(Teams->errorLocalizedString.Text(), Teams->errorLocalizedString.Text()));

  // Now the refresh finds the player leading a team. The same refusal ends as a success: 300 gold
  // is spent and no third dialog appears.
  Backend.Answer("getMyTeam", TeamJson("t1", 2));
  create();
  EXPECT_THAT(spent, ElementsAre(300));
  EXPECT_THAT(Dialogs, SizeIs(2));
  EXPECT_NE(TeamManager::MyPlayerTeamData(), nullptr);
}

TEST_F(TeamManagerTest, AJoinWhoseResponseWasLostIsRecordedOnceTheBackendTellsOfIt) {
  Note<TeamJoined>("joined");
  Backend.Refuse("teamUserJoin", BackendResponse::TimedOut);
  Teams->JoinTeam(OpenTeam());  // the refresh fails, too
  World->Run(0.2);
  EXPECT_THAT(Steps, IsEmpty());
  // The first answer that names t1 completes the pending join. The refresh after it must not
  // record it again.
  Enter();
  Refresh();
  EXPECT_THAT(Steps, ElementsAre("joined"));
  EXPECT_THAT(TeamSaveData::lastJointTeamIds, ElementsAre("t1"));

  const auto closed = OpenTeam("t2");
  closed->isOpen = false;
  // Without a team in the answer the player counts as removed from t1, which gives the "quit kick"
  // event.
  Backend.Answer("getMyTeam", "{}");
  // The join request still times out. That it was received shows in the user list of t2, which
  // contains the player while getMyTeam gives him no team.
  Backend.Answer("getTeam", R"({"team": {"team_id": "t2", "team_type": "closed"}, "users": [{"user_id": "me"}]})");
  Refresh();
  Teams->JoinTeam(closed);
  World->Run(0.2);
  EXPECT_THAT(TeamSaveData::RequestedClosedTeamIds(), ElementsAre("t2"));
  EXPECT_THAT(Events(), ElementsAre("join open", "quit kick", "join_request closed"));
}

// The first attempt stays pending, and the second gets a proper response. Both are about t1, so
// the pending one must be dropped and not recorded beside the other.
TEST_F(TeamManagerTest, AJoinThatIsRepeatedAfterALostResponseIsRecordedOnce) {
  Note<TeamJoined>("joined");
  Backend.Handle("teamUserJoin", [](const Engine::JsonValue&) { return Engine::JsonValue(); });
  Teams->JoinTeam(OpenTeam());  // the refresh fails, too
  World->Run(0.2);
  Backend.Answer("teamUserJoin", R"({"statusCode": "0"})");
  Backend.Answer("getMyTeam", TeamJson("t1", 2));
  Teams->JoinTeam(OpenTeam());
  World->Run(0.2);
  EXPECT_THAT(Steps, ElementsAre("joined"));
  EXPECT_THAT(TeamSaveData::lastJointTeamIds, ElementsAre("t1"));
}

// On a slow connection, the answer to an older refresh can come last.
TEST_F(TeamManagerTest, AnAnswerFromBeforeAChangeIsTooOld) {
  struct Case {
    const char *Before, *After;  // the player's team
    std::function<void()> Change;
  };
  // The cases keep pointers into this string, so it has to outlive them unchanged. Role 2 lets the
  // same answer confirm a foundation as well as a join.
  const std::string in = TeamJson("t1", 2);
  constexpr const char* None = R"({"configs": {"TeamCreateCost": 300}})";
  const Case cases[] = {{None, in.c_str(), [this] { Teams->JoinTeam(OpenTeam()); }},
                        {in.c_str(), None, [this] { Teams->LeaveTeam(); }},
                        {None, in.c_str(), [this] { Teams->CreateMyTeam("frog", "Frogs", "", true, 0, {}); }}};
  for (const char* change : {"teamUserJoin", "teamUserLeave", "teamCreate"})
    Backend.Answer(change, R"({"statusCode": "0"})");
  for (const auto& [before, after, change] : cases) {
    int calls = 0;
    Backend.Answer("getMyTeam", before);
    Refresh();
    // The first refresh takes 3, while the change and the refresh after it take 0.1 each. The old
    // answer therefore arrives last, but still within the run of 5.
    Backend.Latency = 3;
    Teams->UpdateTeamInformation(false, true, {this, [&calls] { ++calls; }}, true);
    Backend.Latency = 0.1;
    Backend.Answer("getMyTeam", after);
    change();
    World->Run(5);
    // Comparing with a std::string compares the text and not the pointer, so this asks whether the
    // case ends in a team.
    EXPECT_EQ(TeamManager::MyPlayerTeamData() != nullptr, after == in) << after;
    EXPECT_EQ(calls, 1) << "whoever waits for it goes on";
  }
}

TEST_F(TeamManagerTest, ALateRefreshDoesNotUndoWhatTheLeaderHasDone) {
  Enter(2);
  for (const char* change : {"teamUserUpgrade", "teamUserDelete"}) Backend.Answer(change, R"({"statusCode": "0"})");
  // Sends a refresh that will arrive late with the old members, then scripts what a later one is
  // told.
  const auto refreshLate = [this](const std::string& mateAfterwards) {
    Backend.Latency = 3;
    Refresh();
    Backend.Latency = 0.1;
    // The quotes are part of the search, so the id "mate" is replaced and the name "Mate" stays.
    // With the first text below, mate's entry gets role 1, the co-leader.
    Backend.Answer("getMyTeam", Engine::Replace(TeamJson("t1", 2), R"("mate")", mateAfterwards));
  };
  refreshLate(R"("mate", "role": 1)");
  Teams->ChangePlayerRole(TeamManager::GetTeamPlayerDataFromId("mate"), TeamPlayerRole::CoLeader);
  World->Run(5);
  EXPECT_EQ(TeamManager::GetTeamPlayerDataFromId("mate")->playerRole, TeamPlayerRole::CoLeader);
  refreshLate(R"("newcomer")");
  Teams->KickPlayerFromTeam(TeamManager::GetTeamPlayerDataFromId("mate"));
  World->Run(5);
  EXPECT_EQ(TeamManager::GetTeamPlayerDataFromId("mate"), nullptr);
  EXPECT_NE(TeamManager::GetTeamPlayerDataFromId("newcomer"), nullptr) << "what else it would have told is asked again";
}

// The server becomes unreachable while the answer is under way and no refresh can follow, so the
// response alone has to be enough to record the join.
TEST_F(TeamManagerTest, AJoinIsRecordedThoughTheNetworkGoesMeanwhile) {
  Note<TeamJoined>("joined");
  Backend.Answer("teamUserJoin", R"({"statusCode": "0"})");
  Backend.Latency = 4;
  Teams->JoinTeam(OpenTeam());
  Backend.IsReachable = false;
  World->Run(5);
  EXPECT_THAT(Steps, ElementsAre("joined"));
  EXPECT_THAT(TeamSaveData::lastJointTeamIds, ElementsAre("t1"));
  EXPECT_THAT(Events(), ElementsAre("join open"));
}

TEST_F(TeamManagerTest, AFoundationThatFailedIsNotPaidForInATeamThatAcceptsThePlayerLater) {
  int spent = 0;
  Signals::Get<RequestSpendGold>().AddListener(this, [&](int gold, const auto&, bool) { spent += gold; });
  Backend.Answer("getMyTeam", R"({"configs": {"TeamCreateCost": 300}})");
  Refresh();
  Backend.Refuse("teamCreate", "Broken");
  // The refusal and the failed refresh together leave the foundation undecided.
  Backend.Handle("getMyTeam", [](const Engine::JsonValue&) { return Engine::JsonValue(); });
  Teams->CreateMyTeam("frog", "Frogs", "", true, 0, {});
  World->Run(0.2);
  TakeErrors();
  // The player turns up as a basic member. A founder would have role 2, so this team is not the
  // one he tried to found and costs nothing.
  Enter(0);
  EXPECT_NE(TeamManager::MyPlayerTeamData(), nullptr);
  EXPECT_EQ(spent, 0);
}

TEST_F(TeamManagerTest, RefusalsSayWhy) {
  // Two codes have a text of their own. Another number such as 7, or a code that is no number,
  // falls back to the general error.
  const std::pair<const char*, const Engine::LocalisedText*> refusals[] = {
      {"1061", &Teams->errorBadWordFilteredLocalizedString},
      {"1052", &Teams->teamJoinRejectWarningLocalizedString},
      {"7", &Teams->errorLocalizedString},
      {"?", &Teams->errorLocalizedString}};
  for (const auto& [code, text] : refusals) {
    Dialogs.clear();
    Backend.Answer("teamUserJoin", Format(R"({"statusCode": "{}"})", code));
    Teams->JoinTeam(OpenTeam());
    World->Run(0.1);
    EXPECT_THAT(Dialogs, ElementsAre(text->Text())) << code;
  }
  EXPECT_EQ(TeamManager::MyPlayerTeamData(), nullptr);
}

TEST_F(TeamManagerTest, ASecondTapRepeatsNoChange) {
  Backend.Latency = 0.5;
  Backend.Answer("teamUserJoin", R"({"statusCode": "0"})");
  Backend.Answer("getMyTeam", TeamJson("t1", 2));
  // The taps fall at 0, 0.2, 0.4 and 0.6. With a latency of 0.5 the first three hit the change
  // itself and the last one hits the refresh that follows it.
  const auto tap = [this](const auto& change) {  // while the change and the refresh after it are under way
    for (int i = 0; i < 4; ++i) {
      change();
      World->Run(0.2);
    }
    World->Run(2);
  };
  tap([this] { Teams->JoinTeam(OpenTeam()); });
  EXPECT_EQ(CountQueries("teamUserJoin"), 1);
  Backend.Answer("teamUserApply", R"({"statusCode": "0"})");
  tap([this] { Teams->ApplyPlayer(TeamManager::GetTeamPlayerDataFromId("mate")); });
  EXPECT_EQ(CountQueries("teamUserApply"), 1);
  Backend.Answer("teamUserApply", R"({"statusCode": "1001"})");
  for (int i = 0; i < 2; ++i) {  // a refused change can be tried again
    Teams->ApplyPlayer(TeamManager::GetTeamPlayerDataFromId("mate"));
    World->Run(1);
  }
  // One query came from the four taps above, and two from the refused attempts, which did not
  // block each other.
  EXPECT_EQ(CountQueries("teamUserApply"), 3);
}

TEST_F(TeamManagerTest, TheSameOpenTeamCannotBeJoinedAThirdTimeWithinHalfAnHour) {
  Backend.Answer("teamUserJoin", R"({"statusCode": "0"})");
  // Returns how many join requests were sent so far; a number that stays the same means that the
  // manager stopped the join itself.
  const auto join = [this] {
    Teams->JoinTeam(OpenTeam());
    World->Run(0.1);
    return CountQueries("teamUserJoin");
  };
  EXPECT_EQ(join(), 1);
  EXPECT_EQ(join(), 2);
  // The refused join that follows has to set the saved time back to the present. Otherwise taking
  // off 29 minutes and then 1 more would leave it 23.5 hours ahead, and the last join could not go
  // through.
  TeamSaveData::lastTeamJoinDateTime += std::chrono::days(1);  // the clock was ahead
  EXPECT_EQ(join(), 2);
  TeamSaveData::lastTeamJoinDateTime -= std::chrono::minutes(29);
  EXPECT_EQ(join(), 2);
  EXPECT_THAT(Dialogs, ElementsAre(testing::HasSubstr("30"), testing::HasSubstr("30")));
  // Now 30 minutes have passed in total, which is just enough.
  TeamSaveData::lastTeamJoinDateTime -= std::chrono::minutes(1);
  EXPECT_EQ(join(), 3);
}

TEST_F(TeamManagerTest, APlayerWhoWasRemovedMeanwhileLosesTheTeam) {
  Note<TeamLeftOrKicked>("left");
  Note<TeamLockedPanelRequested>("locked");
  Enter();
  Backend.Answer("getMyTeam", "{}");
  Refresh();
  // The loss is told once, while the locked panel is asked for by each refresh that finds no team.
  Refresh();
  EXPECT_THAT(Steps, ElementsAre("left", "locked", "locked"));
  EXPECT_THAT(Events(), ElementsAre("quit kick"));
  EXPECT_THAT(Dialogs, IsEmpty()) << "he may have left it on another device";
  EXPECT_TRUE(Backend.Subscriptions.empty());
}

TEST_F(TeamManagerTest, WhoeverMissedTheNoticeOfHisRemovalLearnsItFromTheNextRefusalOrBreak) {
  Backend.Refuse("teamMessageSend", "BadRequest");
  Backend.Answer("teamUserLeave", R"({"statusCode": "1045"})");
  // Each of these has to make the manager ask for the team again; the empty answer then takes the
  // team away.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"a message", [this] { Teams->SendChatMessage("Hi"); }},
      {"leaving", [this] { Teams->LeaveTeam(); }},
      {"a live connection that comes back", [this] { Backend.Reconnect(); }}};
  for (const auto& [name, act] : cases) {
    Enter();
    // Without a team at this point the check after the action would pass for no reason.
    ASSERT_NE(TeamManager::MyPlayerTeamData(), nullptr);
    Backend.Answer("getMyTeam", "{}");
    act();
    World->Run(0.1);
    EXPECT_EQ(TeamManager::MyPlayerTeamData(), nullptr) << name;
  }
}

TEST_F(TeamManagerTest, AFailedRefreshIsRepeatedUntilItSucceeds) {
  Enter();
  Backend.Handle("getMyTeam", [](const Engine::JsonValue&) { return Engine::JsonValue(); });
  Refresh();
  World->Run(2);
  EXPECT_FALSE(Teams->IsConnectionSuccess());
  EXPECT_NE(TeamManager::MyPlayerTeamData(), nullptr) << "a failure does not tell that the player has left it";
  Backend.Answer("getMyTeam", TeamJson());
  // Nobody asks for a refresh here; the manager has to repeat it by itself.
  World->Run(3);
  EXPECT_TRUE(Teams->IsConnectionSuccess() && TeamManager::MyPlayerTeamData());
  const int queries = CountQueries("getMyTeam");
  // After the success the repeating has to stop, so a long wait brings no further query.
  World->Run(60);
  EXPECT_EQ(CountQueries("getMyTeam"), queries);
}

// The backend accepts the join, but the player has no team afterwards and the team is closed with
// him on its list. That makes it a request and not a join.
TEST_F(TeamManagerTest, ATeamThatClosedMeanwhileGetsARequest) {
  int joined = 0;
  Signals::Get<TeamJoined>().AddListener(this, [&] { ++joined; });
  Backend.Answer("teamUserJoin", R"({"statusCode": "0"})");
  Backend.Answer("getMyTeam", "{}");
  Backend.Answer("getTeam", R"({"team": {"team_id": "t1", "team_type": "closed"}, "users": [{"user_id": "me"}]})");
  Teams->JoinTeam(OpenTeam());
  World->Run(0.5);
  EXPECT_EQ(joined, 0);
  EXPECT_THAT(Dialogs, ElementsAre(Teams->teamClosedWarningLocalizedString.Text()));
  EXPECT_THAT(TeamSaveData::RequestedClosedTeamIds(), ElementsAre("t1"));
}

TEST_F(TeamManagerTest, ChangesOfMembersShowAtOnce) {
  Enter(2);
  TeamManager::GetTeamPlayerDataFromId("boss")->playerRole = TeamPlayerRole::Basic;
  const auto team = TeamManager::MyPlayerTeamData();
  team->teamScore = 160;
  const auto mate = TeamManager::GetTeamPlayerDataFromId("mate");
  Backend.Latency = 0.2;
  for (const char* operation : {"teamUserUpgrade", "teamUserDelete"})
    Backend.Answer(operation, R"({"statusCode": "0"})");
  Teams->ChangePlayerRole(mate, TeamPlayerRole::CoLeader);
  Teams->UpdateTeamData(team, false, {});  // the members are read again before the answer comes
  // This answer gives mate no role. It must not turn him back into a basic member after the
  // promotion.
  Backend.Answer("getTeam", TeamJson("t1", 2));
  World->Run(1);
  EXPECT_EQ(TeamManager::GetTeamPlayerDataFromId("mate")->playerRole, TeamPlayerRole::CoLeader);
  // The score is the sum of the levels 30, 40 and 90. Kicking mate takes off his 30 and leaves
  // 130.
  team->teamScore = 160;
  Teams->KickPlayerFromTeam(TeamManager::GetTeamPlayerDataFromId("mate"));
  World->Run(1);
  EXPECT_EQ(team->teamScore, 130);
}

TEST_F(TeamManagerTest, LeavingDoesNotCloseTheSubscriptionOfANewTeam) {
  Enter();
  Backend.Answer("teamUserLeave", R"({"statusCode": "0"})");
  // The refresh after leaving already reports t2, so its subscription opens close to the closing
  // of the one for t1.
  Backend.Answer("getMyTeam", TeamJson("t2"));
  Teams->LeaveTeam();
  World->Run(1);
  ASSERT_EQ(Backend.Subscriptions.size(), 1u);
  EXPECT_EQ(Backend.Subscriptions.begin()->second.Variables["team_id"], "t2");
}

TEST_F(TeamManagerTest, AFullSetOfCoLeadersStopsAPromotion) {
  Enter(2);
  const auto mate = TeamManager::GetTeamPlayerDataFromId("mate");
  // The capacity in TeamJson is 1, so boss takes the one place. The promotion is stopped before a
  // query is sent, and the dialog names the limit.
  TeamManager::GetTeamPlayerDataFromId("boss")->playerRole = TeamPlayerRole::CoLeader;
  Teams->ChangePlayerRole(mate, TeamPlayerRole::CoLeader);
  World->Run(0.1);
  EXPECT_EQ(CountQueries("teamUserUpgrade"), 0);
  EXPECT_THAT(Dialogs, ElementsAre(testing::HasSubstr("1")));

  // The place is free again, so the request goes out and the backend's refusal is what shows.
  TeamManager::GetTeamPlayerDataFromId("boss")->playerRole = TeamPlayerRole::Basic;
  Backend.Refuse("teamUserUpgrade", "Broken");
  Teams->ChangePlayerRole(mate, TeamPlayerRole::CoLeader);
  World->Run(0.1);
  EXPECT_EQ(Dialogs.back(), Teams->errorLocalizedString.Text());
}

// Type "2" is a removal and "4" a promotion. A notice counts if its sender is the one it names and
// ranks above the player; otherwise it changes nothing by itself and just causes a refresh.
TEST_F(TeamManagerTest, OnlySuperiorsCanRemoveOrPromoteThePlayer) {
  Enter();
  const int refreshes = CountQueries("getMyTeam");
  Send("a", "mate", "2", Notice("mate", "me"));
  Send("b", "mate", "2", Notice("boss", "me"));  // in the name of another
  Send("c", "mate", "4", Notice("mate", "me"));
  EXPECT_NE(TeamManager::MyPlayerTeamData(), nullptr);
  EXPECT_EQ(CountQueries("getMyTeam"), refreshes + 3);  // the backend knows better
  EXPECT_EQ(TeamSaveData::LatestSavedTeamPlayerRole(), TeamPlayerRole::Basic);
  EXPECT_THAT(Events(), IsEmpty());

  // Boss leads the team and sends this in his own name, so the new role is saved.
  Send("d", "boss", "4", Notice("boss", "me"));
  EXPECT_EQ(TeamSaveData::LatestSavedTeamPlayerRole(), TeamPlayerRole::CoLeader);
  Backend.Answer("getMyTeam", "{}");
  Send("e", "boss", "2", Notice("boss", "me"));
  EXPECT_EQ(TeamManager::MyPlayerTeamData(), nullptr);
  EXPECT_THAT(Events(), ElementsAre("promote promote", "quit kick"));
}

TEST_F(TeamManagerTest, SearchResultsNeedTheTextInTheNameAndALogo) {
  // The search ignores case, so "ab" finds ABBA. Cabin contains the text but has no logo, and
  // Frogs has a logo but not the text.
  Backend.Answer("getTeamSearch", R"([{"name": "Crab Club", "logo": "frog"}, {"name": "ABBA", "logo": "frog"},
                                      {"name": "Cabin"}, {"name": "Frogs", "logo": "frog"}])");
  std::vector<std::string> names;
  Teams->GetSearchTeamDatas("ab", {this, [&](const std::vector<std::shared_ptr<TeamData>>& teams) {
                                     for (const auto& team : teams) names.push_back(team->teamName);
                                   }});
  World->Run(0.1);
  EXPECT_THAT(names, ElementsAre("Crab Club", "ABBA"));
}

TEST_F(TeamManagerTest, AnUnknownLogoIsTheKnot) {
  EXPECT_EQ(TeamManager::TeamSpriteCount(), 30);
  // An unknown id gets a default sprite, so a caller has something to draw.
  EXPECT_EQ(TeamManager::GetTeamSprite("nobody").teamSprite, Engine::Sprite::Find("teams/TR"));
  EXPECT_EQ(TeamManager::GetTeamSprite("10").teamSprite, Engine::Sprite::Find("teams/frog"));
}

}  // namespace
