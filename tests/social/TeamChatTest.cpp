/*
 * Tests the chat of a team and its store of lives against a scripted Backend. Handle, Answer and
 * Refuse fix how a query is answered, Push delivers a live message, and Latency holds answers back
 * so that they can arrive in an awkward order. The results are read from the messages in
 * TeamManager, from signals, from Dialogs and from the saved data. An answer has to be set before
 * the call that asks for it, and time has to run before the result is checked.
 */
#include "TeamFixture.h"
#include "app/game/GameManager.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/utils/LocalizationUtils.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "sdk/core/util/TimeManager.h"
#include "social/teams/TeamUtils.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "support/FullDisk.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

// A request for lives with one helper out of two, so a single further helper fills it.
constexpr const char* Lives =
    R"({"health_request_user": "mate", "health_sender_users": [{"user_id": "boss"}], "health_max": 2})";

class TeamChatTest : public TeamFixture {
 protected:
  // Answers the newest page with these messages.
  void SetPage(Engine::JsonValue::List messages, const std::string& nextToken = {}) {
    Engine::JsonValue page = Engine::JsonValue::EmptyObject();
    page.Set("items", std::move(messages));
    if (!nextToken.empty()) page.Set("nextToken", nextToken);
    // The page is captured by value, since the handler outlives this call. It answers each later
    // query too, until another page is set.
    Backend.Handle("getTeamMessages", [page](const Engine::JsonValue&) { return page; });
  }
  // The short run lets the message be handled before the test looks at the chat.
  void Push(const std::string& id, const std::string& user, const std::string& type, const std::string& content) {
    Backend.Push("teamMessageSent", Message(id, user, type, content));
    World->Run(0.05);
  }
  // Needs at least one message in the chat, because back() on an empty list is undefined.
  const ATeamChatMessage& Last() const { return *Teams->TeamChatMessages().back(); }
};

TEST_F(TeamChatTest, TheNewestPageIsSortedNamedAndFreedFromShortStays) {
  using std::chrono::minutes;
  // Turns minutes into Unix seconds. User a joins at 0 and leaves at 40, so both notices are
  // dropped as a short stay; user b stays from 2 to 65, which is 63 minutes, and both are kept.
  const auto at = [](int minute) { return 1'700'000'000 + minute * 60; };
  SetPage({Message("late", "mate", "0", "Good night", at(90)), Message("gone", "stranger", "0", "Bye", at(80)),
           Message("left", "a", "6", Notice("a"), at(40)), Message("joined", "a", "1", Notice("a"), at(0)),
           Message("left later", "b", "6", Notice("b"), at(65)), Message("joined early", "b", "1", Notice("b"), at(2)),
           Message("admin", "server", "9", "News", at(50)), Message("unreadable", "mate", "3", "{", at(51)),
           Message("empty", "mate", "3", R"({"health_max": 0})", at(52))});
  Enter();
  EXPECT_THAT(Shown(), ElementsAre("joined early", "admin", "left later", "gone", "late"));
  EXPECT_EQ(Teams->TeamChatMessages()[1]->username, "server");
  // The author is no longer a member, so a general name for people who left takes the place of the
  // real one.
  EXPECT_EQ(Teams->TeamChatMessages()[3]->username, Teams->leftUserDisplayedUsername.Text());
  EXPECT_EQ(Last().username, "Mate");
  // One error for the content that is not valid JSON and one for the request with a maximum of 0;
  // both messages are missing from the chat.
  EXPECT_EQ(TakeErrors().size(), 2u);

  // Switches off the written messages of players; the notices and the one from the server remain.
  GlobalSaveData::_isChatMessagesEnabled = false;
  Refresh();
  EXPECT_THAT(Shown(), ElementsAre("joined early", "admin", "left later"));
  TakeErrors();
}

TEST_F(TeamChatTest, MessagesOfTheSameSecondKeepTheirOrder) {
  // With equal times a stable sort alone would keep 3, 2, 1. The page lists the newest first, so
  // its order has to be turned round as well.
  SetPage({Message("3", "mate", "0", "three", 1000), Message("2", "mate", "0", "two", 1000),
           Message("1", "mate", "0", "one", 1000)});  // as the backend lists them
  Enter();
  EXPECT_THAT(Shown(), ElementsAre("1", "2", "3"));
}

TEST_F(TeamChatTest, LiveMessagesArriveNowAndChangeTheirRequestsInPlace) {
  SetPage({Message("request", "mate", "3", Lives, 1000)});
  Enter();
  int received = 0, updated = 0;
  Signals::Get<TeamChatMessageReceived>().AddListener(this, [&] { ++received; });
  Signals::Get<TeamChatMessageUpdated>().AddListener(this, [&] { ++updated; });
  Push("hello", "mate", "0", "Hello <b>all</b> 🐸");
  EXPECT_THAT(Shown(), ElementsAre("request", "hello"));
  EXPECT_LT(TimeManager::GetUtcTime() - Last().dateTime, std::chrono::seconds(2));
  Push("hello", "mate", "0", "Hello again");  // a message that comes twice
  Push(
      "request", "mate", "3",
      R"({"health_request_user": "mate", "health_sender_users": [{"user_id": "boss"}, {"user_id": "me"}], "health_max": 2})");
  EXPECT_THAT(Shown(), ElementsAre("request", "hello"));
  // The second "hello" has a known id and raises neither counter. The repeated request changes the
  // existing message, which counts as an update and not as an arrival.
  EXPECT_EQ(received, 1);
  EXPECT_EQ(updated, 1);
  // Two helpers now meet the maximum of 2. The message keeps its place in the list, and ShowInView
  // alone turns false.
  EXPECT_FALSE(Teams->TeamChatMessages()[0]->ShowInView());  // full
}

TEST_F(TeamChatTest, AnEditedTeamIsReadAgain) {
  Enter();
  Backend.Answer("getMyTeam", Engine::Replace(TeamJson(), "Knots", "Loops"));
  Push("edit", "boss", "8", Notice("boss"));
  EXPECT_EQ(TeamManager::MyPlayerTeamData()->teamName, "Loops");
}

TEST_F(TeamChatTest, AnUnknownAuthorIsLookedUp) {
  Enter();
  Push("joined", "newcomer", "1", Notice("newcomer"));  // reading the members fails
  // Replaces the id "mate" but not the name "Mate", which is why the newcomer goes by that name
  // below.
  Backend.Answer("getTeam", Engine::Replace(TeamJson(), "mate", "newcomer"));
  Push("hello", "newcomer", "0", "Hello");
  EXPECT_EQ(Last().username, "Mate");
}

TEST_F(TeamChatTest, AMessageThatArrivesWhileThePageLoadsIsKept) {
  SetPage({Message("old", "mate", "0", "Hi", 1000)});
  Enter();
  // The answer is held back by 1, so the message pushed next arrives while the page is under way.
  // That page holds just the old message, and putting it in place must not remove the new one.
  Backend.Latency = 1;
  Teams->GetAndLoadTeamMessages();
  Push("new", "mate", "0", "Me too");
  World->Run(2);
  EXPECT_THAT(Shown(), ElementsAre("old", "new"));
}

TEST_F(TeamChatTest, AFailedPageKeepsTheChatAndOneOfAnotherTeamIsDropped) {
  SetPage({Message("old", "mate", "0", "Hi", 1000)});
  Enter();
  Backend.Refuse("getTeamMessages", "Broken");
  Refresh();
  EXPECT_THAT(Shown(), ElementsAre("old"));
  int cleared = 0;
  Signals::Get<TeamChatMessagesCleared>().AddListener(this, [&] { ++cleared; });
  // The messages are still refused here, so the chat empties because the team is another one and
  // not because a new page came.
  Backend.Answer("getMyTeam", TeamJson("t2"));
  Refresh();
  EXPECT_THAT(Shown(), IsEmpty());
  EXPECT_EQ(cleared, 1) << "on the screen, too";
}

TEST_F(TeamChatTest, OlderPagesAreHandedOutByTheirToken) {
  SetPage({Message("b", "mate", "0", "2", 2000)}, "older");
  Enter();
  std::vector<std::string> older;
  Signals::Get<TeamPreviousChatMessagesLoaded>().AddListener(this, [&](const TeamManager::Messages& messages) {
    for (const auto& message : messages) older.push_back(message->messageId);
  });
  // This page has no token, which marks it as the last. The second call therefore sends nothing,
  // and the newest query is still the one with "older". The page is handed to listeners newest
  // first and does not enter the chat itself.
  SetPage({Message("y", "mate", "0", "0", 1000), Message("z", "mate", "0", "1", 1500)});
  Teams->LoadPreviousMessage();
  World->Run(0.1);
  Teams->LoadPreviousMessage();  // there are no more
  World->Run(0.1);
  EXPECT_THAT(older, ElementsAre("z", "y"));
  EXPECT_THAT(Shown(), ElementsAre("b"));
  EXPECT_EQ(Backend.Queries.back().Variables["nextToken"], "older");
  EXPECT_EQ(Backend.Queries.back().Variables["limit"], 30);
}

TEST_F(TeamChatTest, PagesThatComeLateAreShownOnceOrNotAtAll) {
  SetPage({Message("b", "mate", "0", "2", 2000)}, "older");
  Enter();
  int pages = 0;
  Signals::Get<TeamPreviousChatMessagesLoaded>().AddListener(this, [&] { ++pages; });
  Backend.Latency = 5;
  const int queries = CountQueries("getTeamMessages");
  Teams->LoadPreviousMessage();
  World->Run(3);
  // Comes at 3, while the answer to the first call is due at 5, so it must not send a second
  // query.
  Teams->LoadPreviousMessage();
  World->Run(7);
  EXPECT_EQ(CountQueries("getTeamMessages"), queries + 1);
  EXPECT_EQ(pages, 1);

  // Both of these are answered after 5, but the query made below after 1. The page with "c" is
  // thus in place first, and the two late answers must change nothing.
  Teams->LoadPreviousMessage();
  Teams->GetAndLoadTeamMessages();  // answered last
  Backend.Latency = 1;
  SetPage({Message("c", "mate", "0", "3", 3000)}, "newer");
  Teams->GetAndLoadTeamMessages();
  World->Run(7);
  EXPECT_EQ(pages, 1) << "it does not follow on the page that is shown";
  EXPECT_THAT(Shown(), ElementsAre("c"));
}

TEST_F(TeamChatTest, WrittenMessagesAreCutAndBlankOnesRefused) {
  Enter();
  Teams->SendChatMessage(" \n ");
  EXPECT_THAT(Dialogs, ElementsAre(Teams->teamChatEmptyMessageWarningLocalizedString.Text()));
  // 600 characters are cut to 500, and both fields of the query carry the cut text.
  Teams->SendChatMessage(std::string(600, 'x'));
  World->Run(0.1);
  const Engine::JsonValue& sent = Backend.Queries.back().Variables;
  EXPECT_EQ(sent["message"], std::string(500, 'x'));
  EXPECT_EQ(sent["message_content"], std::string(500, 'x'));
  EXPECT_EQ(sent["message_type"], "0");
  EXPECT_THAT(Shown(), IsEmpty());  // it comes back from the backend
  Backend.Refuse("teamMessageSend", "Broken");
  Teams->SendChatMessage("Lost");
  World->Run(0.1);
  EXPECT_EQ(Dialogs.back(), Teams->errorLocalizedString.Text());
}

TEST_F(TeamChatTest, GiftsAreWorthTheirWholeAmountAndRememberWhoClaimedThem) {
  Enter();
  const auto content = [](const char* claims) {
    return Format(R"({"userID": "mate", "reward": {"key": "coin", "value": 10, "count": 3}, "claim_list": [{}]})",
                  claims);
  };
  Push("gift", "mate", "20", content(""));
  const auto& gift = static_cast<const TeamChatJourneyGiftMessage&>(Last());
  // The amount is the value times the count: 10 * 3 = 30.
  EXPECT_EQ(gift.eventTypeAmount.Amount, 30);
  EXPECT_TRUE(gift.CanBeClaimedByMe());
  // The same id updates the message in place, so the reference gift, taken before, sees the new
  // claim list.
  Push("gift", "mate", "20", content("\"me\""));
  EXPECT_THAT(Shown(), ElementsAre("gift"));
  EXPECT_FALSE(gift.CanBeClaimedByMe());
  Push("unknown", "mate", "10", "{}");
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Unhandled Message : ")));
}

TEST_F(TeamChatTest, AGiftIsPaidOnceThoughItsAnswerIsBad) {
  Enter();
  // The product of the two numbers is 4e18, far beyond a 32-bit int; the gift must still be
  // readable and open to a claim.
  Push("gift", "mate", "20",
       R"({"userID": "mate", "reward": {"key": "coin", "value": 2000000000, "count": 2000000000}, "claim_list": []})");
  EXPECT_TRUE(static_cast<const TeamChatJourneyGiftMessage&>(Last()).CanBeClaimedByMe());
  Object::New("claims").Add<ClaimManager>();
  GameManager::CurrentGameState = GameState::Menu;
  int gold = 0;
  Signals::Get<RequestCollectGold>().AddListener(
      this, [&](int amount, const std::optional<DiffInfo>&, bool) { gold += amount; });
  const char* source = JourneyPassEventManager::TeamGiftClaims.Name;
  // An answer without a status code settles nothing: the claim stays open and no gold is paid
  // until a later attempt gets a clear answer.
  Backend.Answer("journeyPassAction", "{}");
  ClaimReward(
      {.source = source,
       .reward = "gift",
       .grants = {{{{EventRewardType::Gold, 30}}, {DiffReason::team, DiffReasonAction::journeypass_team_gift}}}});
  World->Run(0.5);
  EXPECT_TRUE(IsClaimOpen(source, "gift"));
  EXPECT_EQ(gold, 0);
  Backend.Answer("journeyPassAction", R"({"statusCode": 1001})");
  World->Run(5);
  EXPECT_FALSE(IsClaimOpen(source, "gift"));
  EXPECT_EQ(gold, 30) << "refused, because it was paid before";
  World->Run(30);
  EXPECT_EQ(gold, 30);
}

// Plays the backend's store of lives: List is what it reports, and IsConfirming decides whether a
// collected life is accepted. Once it is accepted, List keeps just life "2", so tests collect life
// "1".
class TeamLivesTest : public TeamFixture {
 protected:
  TeamLivesTest() {
    // Adds the lives to the saved number itself, so each grant can be seen there. Starting from 3
    // leaves room below the full 5.
    Signals::Get<RequestIncreasePlayerHealth>().AddListener(
        this, [](int lives, const auto&, bool) { PlayerHealthSaveData::_playerHealth += lives; });
    PlayerHealthSaveData::_playerHealth = 3;
    Backend.Handle("teamAction", [this](const Engine::JsonValue& variables) {
      const std::string action = *variables["action"].AsText();
      if (action == "healthListV2") return Engine::JsonValue(List);
      if (action == "healthCollectV2" && IsConfirming) List = R"({"list": [{"msg_id": "2", "username": "Boss"}]})";
      return Engine::JsonValue(action == "healthCollectV2" && !IsConfirming ? R"({"statusCode": "1"})"
                                                                            : R"({"statusCode": "0"})");
    });
    Enter();
    Teams->GetAndUpdateTeamHealthStoreList();
    World->Run(0.1);
  }
  // Counts over the whole record of queries, so a test takes the number beforehand and compares
  // the difference.
  int CountActions(const std::string& action) const {
    return static_cast<int>(std::ranges::count_if(
        Backend.Queries, [&](const BackendQuery& query) { return query.Variables["action"] == action; }));
  }

  std::string List = R"({"list": [{"msg_id": "1", "username": "Mate"}, {"msg_id": "2", "username": "Boss"}]})";
  bool IsConfirming = false;
};

TEST_F(TeamLivesTest, ACollectedLifeIsGrantedOnceAndReportedUntilConfirmed) {
  ASSERT_EQ(TeamManager::GetFreeLivesCount(), 2);
  // The life is granted at once, from 3 to 4, without waiting for the backend. The second call
  // with the same id must grant nothing.
  Teams->CollectHealth("1", false);
  EXPECT_EQ(PlayerHealthSaveData::_playerHealth, 4);
  EXPECT_EQ(TeamManager::GetFreeLivesCount(), 1);
  Teams->CollectHealth("1", false);
  EXPECT_EQ(PlayerHealthSaveData::_playerHealth, 4);

  // The backend has not confirmed yet and still lists life "1"; the saved id keeps it from being
  // offered again.
  Teams->GetAndUpdateTeamHealthStoreList();
  World->Run(0.1);  // it is reported as soon as it is saved
  const int before = CountActions("healthCollectV2");
  // One more report falls within 11, because the last was refused. After a confirmation the
  // reports stop, as the run of 60 shows.
  World->Run(11);
  EXPECT_EQ(CountActions("healthCollectV2"), before + 1);
  IsConfirming = true;
  World->Run(20);
  EXPECT_EQ(CountActions("healthCollectV2"), before + 2);
  EXPECT_THAT(TeamSaveData::CollectedTeamHealthMessageIds, IsEmpty());
  World->Run(60);
  EXPECT_EQ(CountActions("healthCollectV2"), before + 2);
  EXPECT_EQ(PlayerHealthSaveData::_playerHealth, 4);
  EXPECT_EQ(TeamManager::GetFreeLivesCount(), 1);
}

TEST_F(TeamLivesTest, ALifeThatCannotBeSavedStaysWithTheTeam) {
  SaveManager::Start();
  IsConfirming = true;
  {
    // The disk is full just within these braces. As long as the collected life cannot be saved it
    // must not be reported, or the backend would drop a life that the game could forget.
    const FullDisk disk(1);
    Teams->CollectHealth("1", false);
    World->Run(1);
    EXPECT_EQ(CountActions("healthCollectV2"), 0);
  }
  SaveManager::SaveAll();
  Teams->GetAndUpdateTeamHealthStoreList();
  World->Run(25);
  EXPECT_EQ(CountActions("healthCollectV2"), 1);
  EXPECT_THAT(TeamSaveData::CollectedTeamHealthMessageIds, IsEmpty());
  TakeErrors();
}

TEST_F(TeamLivesTest, ALateListDoesNotBringBackACollectedLife) {
  IsConfirming = true;
  Backend.Latency = 1;
  Teams->GetAndUpdateTeamHealthStoreList();
  // The list asked for above is still on its way, while the collection is confirmed at once. When
  // the list arrives at 1, the saved id is already gone, yet life "1" must not return.
  Backend.Latency = 0;
  Teams->CollectHealth("1", false);
  World->Run(0.5);
  EXPECT_THAT(TeamSaveData::CollectedTeamHealthMessageIds, IsEmpty());
  World->Run(1);
  EXPECT_EQ(TeamManager::GetFreeLivesCount(), 1);
}

TEST_F(TeamLivesTest, FullLivesAndAFullStoreSendNothing) {
  PlayerHealthSaveData::_playerHealth = 5;
  // At 5 lives a warning appears, and the life stays in the store for later.
  Teams->CollectHealth("1", false);
  EXPECT_THAT(Dialogs, ElementsAre(Teams->teamCollectMaxHealthReachedWarningLocalizedString.Text()));
  EXPECT_EQ(CountActions("healthCollectV2"), 0);
  EXPECT_EQ(TeamManager::GetFreeLivesCount(), 2);
  Teams->SendRequestHelpMessage();  // two lives wait, and the store holds two
  EXPECT_THAT(Dialogs.back(), testing::HasSubstr("2"));
  EXPECT_EQ(CountActions("healthRequest"), 0);
}

TEST_F(TeamLivesTest, ARefusedLifeIsNoHelp) {
  ClaimAnswer isHelped;
  // Takes the place of the fixture's handler for this action, so the help is refused.
  Backend.Answer("teamAction", R"({"statusCode": "1001"})");
  Teams->HelpUser("request", {this, [&](ClaimAnswer answer) { isHelped = answer; }});
  World->Run(0.1);
  EXPECT_EQ(isHelped, false);
}

TEST(TeamTextsTest, TheWaitForTheNextRequestIsRoundedUpToMinutes) {
  using namespace std::chrono_literals;
  LocalizationUtils::HourSuffix = "h";
  LocalizationUtils::MinuteSuffix = "m";
  // The wait is cut to whole minutes and one is added: 3h 59min 10s gives 239 + 1 = 240 minutes,
  // shown as 4h 0m. Waits below zero count as zero, and a full day drops out, so 24h 5min gives 0h
  // 6m.
  const std::pair<std::chrono::microseconds, const char*> cases[] = {
      {59s, "0h 1m"}, {3h + 59min + 10s, "4h 0m"}, {2h + 59min + 30s, "3h 0m"}, {-30s, "0h 1m"},
      {-3h, "0h 1m"}, {24h + 5min, "0h 6m"}};
  for (const auto& [wait, text] : cases) EXPECT_EQ(TeamUtils::GetNextHealthTimeDisplayString(wait), text);
}

}  // namespace
