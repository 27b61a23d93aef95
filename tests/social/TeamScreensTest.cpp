/*
 * Plays the team pages in the running game: taps and typed text go in, and the tests look at
 * active objects, dialogs, gold and the queries sent. SetUp leaves the player outside a team with
 * one closed team suggested to him; Enter changes the answers and refreshes to put him into it.
 * Screens follow the backend after a World run, so a test scripts first, then acts, then runs.
 * Several tests change the latency between two steps so that a push or a refresh overtakes an
 * earlier response.
 */
#include "TeamFixture.h"
#include "engine/base/Text.h"
#include "engine/device/Keyboard.h"
#include "engine/input/Seen.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamInfoView.h"
#include "social/teams/TeamUtils.h"
#include "social/teams/ui/TeamChatMessageUIItem.h"
#include "social/teams/ui/TeamChatRequestHelpUIItem.h"
#include "social/teams/ui/TeamCreateEditPanel.h"
#include "social/teams/ui/TeamInfoPanel.h"
#include "support/ShowsScreen.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// The whole game with a scripted backend, on the team page.
class TeamScreensTest : public WholeGameTest {
 protected:
  void SetUp() override {
    UserUtils::SetConstantUserId("me");
    // The answers are in place before the game begins, so that queries sent during its start find
    // them.
    Backend.Answer("getMyTeam", R"({"configs": {"TeamCreateCost": 300}})");
    Backend.Answer("getTeamSuggest", R"([{"team_id": "t1", "name": "Knots", "logo": "10", "team_type": "closed",
                                          "required_level": 50, "capacity": 3, "max_capacity": 50}])");
    Backend.Answer("teamAction", R"({"statusCode": "0"})");
    ASSERT_TRUE(Begin());
    // Level 40 is below the 50 that the suggested team requires, and 1000 gold covers the cost of
    // 300.
    Do("debug level 40");
    Do("debug gold 1000");
    GlobalSaveData::SetUsername("Me");
    Signals::Get<RequestDialogPanel>().AddListener(this, [this](const std::string& text) { Dialogs.push_back(text); });
    World->Run(1);
    Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(3, true);
    World->Run(1);
  }
  void Enter(int role) {
    Backend.Answer("getMyTeam", TeamFixture::TeamJson("t1", role));
    // The card reads getTeam and the page getMyTeam, so both have to tell the same role.
    Backend.Answer("getTeam", TeamFixture::TeamJson("t1", role));
    Refresh();
  }
  void Refresh() {
    TeamManager::Instance()->UpdateTeamInformation(false, true, {}, true);
    World->Run(0.5);
  }
  void Push(const std::string& id, const std::string& user, const std::string& type, const std::string& content) {
    Backend.Push("teamMessageSent", TeamFixture::Message(id, user, type, content));
    World->Run(1);
  }
  // Looks at active objects, so one that exists but is hidden counts as not shown.
  static bool IsShown(const std::string& name) { return !Engine::FindActive(name).empty(); }
  // Takes the first match. Without one, at() throws, so the test fails here and not later on a bad
  // reference.
  static Object& Find(const std::string& name) { return *Engine::FindActive(name).at(0); }
  // The messages on the screen from the newest to the oldest.
  static std::vector<std::string> Rows() {
    std::vector<std::string> ids;
    const Object& messages = Find("chat/messages");
    for (int i = 0; i < messages.ChildCount(); ++i)
      if (messages.Child(i).IsSetActive())
        ids.push_back(messages.Child(i).Get<ATeamChatUIItem>()->GetTeamChatMessageId());
    return ids;
  }
  // The senders are pasted in as JSON objects separated by commas. The maximum is 3, so three of
  // them fill the request.
  static std::string Request(const std::string& senders) {
    return R"({"health_request_user": "mate", "health_sender_users": [)" + senders + R"(], "health_max": 3})";
  }

  FakeBackend Backend;
  std::vector<std::string> Dialogs;
};

TEST_F(TeamScreensTest, ATeamIsFoundedFromTheForm) {
  ShowsScreen("TeamLogoSelection_Popup");
  RecordedAnalytics analytics;
  Do("tap join/button");
  Do("tap tabs/create");
  Do("tap content/confirm");
  EXPECT_EQ(Dialogs.size(), 1u);  // it needs a name
  Do("tap form/name");
  Do("type Frogs");
  Do("key enter");
  Do("tap level/next");
  EXPECT_THAT(Dialogs.back(), testing::HasSubstr("0"));  // level 40 cannot ask for 50
  // Moves the type to closed, which the query at the end confirms.
  Do("tap type/next");
  Do("tap form/logo");
  ASSERT_TRUE(WaitFor("TeamLogoSelection_Popup"));
  Do("tap TeamLogoSelection_Popup/LogoCell");
  EXPECT_FALSE(IsOpen("TeamLogoSelection_Popup"));

  const auto& price = *UIFrameHelper::UIFrame->GetObject().GetInChildren<TeamCreateEditPanel>(true)->createCostText;
  // The tests set the gold field directly, so the signal is needed to make the button redraw. The
  // sprite and the material together tell whether the price looks payable.
  const auto look = [&] {
    Signals::Get<PlayerGoldChanged>().Dispatch(false);
    return std::pair(price.GetObject().Parent()->Get<Engine::Image>()->sprite, price.material);
  };
  // Exactly the price is enough; one coin less changes the look, and confirming then leads to the
  // store.
  GlobalSaveData::_playerGold = 300;
  const auto payable = look();
  EXPECT_TRUE(payable.first);
  GlobalSaveData::_playerGold = 299;
  EXPECT_NE(look().first, payable.first);
  EXPECT_NE(look().second, payable.second);
  Do("tap content/confirm");
  ASSERT_TRUE(WaitFor("StorePopup"));
  Do("tap StorePopup/close");
  GlobalSaveData::_playerGold = 1000;
  // Drops what was recorded so far, so that the check below covers the foundation and not the gold
  // set by hand.
  analytics.Clear();
  Backend.Answer("teamCreate", R"({"statusCode": "0"})");
  // The refresh after the foundation has to find the player as the leader before the 300 are
  // taken, which leaves 700 of 1000.
  Backend.Answer("getMyTeam", TeamFixture::TeamJson("t1", 2));
  Do("tap content/confirm");
  World->Run(1);
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 700);
  EXPECT_TRUE(analytics.EconomyAddsUp());
  EXPECT_TRUE(IsShown("content/team"));
  const auto sent = std::ranges::find(Backend.Queries, "teamCreate", &BackendQuery::JsonKey);
  EXPECT_EQ(sent->Variables["name"], "Frogs");
  EXPECT_EQ(sent->Variables["team_type"], "closed");
}

TEST_F(TeamScreensTest, ThePageSaysThatThereIsNoConnectionOnlyUntilTheServerIsBack) {
  Backend.IsReachable = false;
  // Gives the game time to notice that the server is gone.
  World->Run(3);
  Do("tap join/button");
  EXPECT_TRUE(IsShown("TeamPanel/content/offline"));
  Backend.IsReachable = true;
  World->Run(3);
  EXPECT_FALSE(IsShown("TeamPanel/content/offline"));
  Do("tap join/button");
  EXPECT_TRUE(IsShown("content/discovery"));
}

TEST_F(TeamScreensTest, TheRanksAreFetchedOnceTheServerIsBack) {
  Backend.IsReachable = false;
  World->Run(3);
  Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(1, true);
  World->Run(1);
  EXPECT_TRUE(IsShown("LeaderBoardsPanel/content/offline"));
  Backend.Answer("leaderboardAction", R"({"totalPage": 1, "players": [{"u": "Mate"}], "teams": [{"tN": "Knots"}]})");
  // Nothing is tapped after this, so the page has to fetch the ranks by itself.
  Backend.IsReachable = true;
  World->Run(3);
  EXPECT_FALSE(IsShown("LeaderBoardsPanel/content/offline"));
}

TEST_F(TeamScreensTest, TheCardOffersWhatTheViewerMayDo) {
  ShowsScreen("TeamEdit_Popup");
  // Joins the names of the visible buttons in the order of this list, each followed by a space,
  // which is why the expected texts end in one.
  const auto buttons = [] {
    std::string shown;
    for (const char* name : {"join", "pending", "edit", "leave", "closedEdit", "switch", "closedLeave"})
      if (IsShown(std::string("buttons/") + name)) shown += std::string(name) + " ";
    return shown;
  };
  Backend.Answer("getTeam", TeamFixture::TeamJson());
  Do("tap join/button");
  Do("tap TeamRow/look");
  World->Run(0.5);
  EXPECT_EQ(buttons(), "join ");
  Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(2, true);
  World->Run(1);
  EXPECT_FALSE(IsShown("TeamInfoPanel"));  // the card does not cover the next page
  Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(3, true);
  World->Run(1);
  Enter(0);
  Do("tap header/info");
  World->Run(0.5);
  EXPECT_EQ(buttons(), "leave ");
  Do("tap TeamInfoPanel/close/button");
  // The same card is opened as a leader, who gets the buttons for editing and switching as well as
  // leaving.
  Enter(2);
  Do("tap header/info");
  World->Run(0.5);
  EXPECT_EQ(buttons(), "closedEdit switch closedLeave ");
  Refresh();
  EXPECT_TRUE(IsShown("TeamInfoPanel"));  // a refresh leaves the card open

  Do("tap closedEdit/button");
  ASSERT_TRUE(WaitFor("TeamEdit_Popup"));  // above the card
  // Back closes what is on top: first the popup, then the card. The card uses up the second press,
  // so the question about quitting the game doesn't come up.
  Do("key back");
  World->Run(1);
  EXPECT_FALSE(IsOpen("TeamEdit_Popup"));
  EXPECT_TRUE(IsShown("TeamInfoPanel"));
  Do("key back");
  World->Run(1);
  EXPECT_FALSE(IsShown("TeamInfoPanel"));
  EXPECT_FALSE(IsOpen("GameQuitPopup"));
  Do("tap header/info");
  World->Run(0.5);
  Backend.Answer("teamUserLeave", R"({"statusCode": "0"})");
  // Scripted before the confirmation, since the refresh after leaving has to find no team for the
  // page to show its locked state.
  Backend.Answer("getMyTeam", "{}");
  Do("tap closedLeave/button");
  ASSERT_TRUE(WaitFor("ConfirmationPopup"));
  Do("tap ConfirmationPopup/yes");
  World->Run(1);
  EXPECT_TRUE(IsShown("content/locked"));
  EXPECT_FALSE(IsShown("TeamInfoPanel"));
}

// The callback hears of both outcomes: false when the team can't be fetched, together with a
// dialog, and true once the card is open.
TEST_F(TeamScreensTest, AnyTeamOpensFromARanking) {
  Backend.Answer("getTeam", TeamFixture::TeamJson("t7"));
  std::vector<bool> results;
  const auto show = [&] {
    ShowTeamInfo("t7", *UIFrameHelper::GetUIFrameTeamInfoPanelContainer(),
                 {this, [&results](bool isOpen) { results.push_back(isOpen); }});
    World->Run(0.5);
  };
  Backend.IsReachable = false;
  show();
  EXPECT_FALSE(IsShown("TeamInfoPanel"));
  EXPECT_EQ(Dialogs.size(), 1u);
  Backend.IsReachable = true;
  show();
  EXPECT_TRUE(IsShown("TeamInfoPanel"));
  EXPECT_THAT(results, ElementsAre(false, true));
}

TEST_F(TeamScreensTest, TheChatGrowsFromTheBottomWithRequestsThatNeedHelpFirst) {
  Engine::JsonValue page = Engine::JsonValue::EmptyObject();
  // "request" is the oldest but still needs help, so it comes first. "full" has one sender of one,
  // so it gets no row. The other two follow with the newer one first.
  page.Set("items", Engine::JsonValue::List{
                        TeamFixture::Message("request", "mate", "3", Request(""), 1000),
                        TeamFixture::Message(
                            "full", "boss", "3",
                            R"({"health_request_user": "boss", "health_sender_users": [{}], "health_max": 1})", 1001),
                        TeamFixture::Message("hello", "boss", "0", "Hello <size=900>you", 2000),
                        TeamFixture::Message("joined", "mate", "1", TeamFixture::Notice("mate"), 3000)});
  Backend.Handle("getTeamMessages", [page](const Engine::JsonValue&) { return page; });
  Enter(0);
  EXPECT_THAT(Rows(), ElementsAre("request", "joined", "hello"));
  // Two words of 200 letters have to wrap over many lines, which the height check below relies on.
  Push("new", "me", "0", std::string(200, 'x') + " " + std::string(200, 'y'));
  Push("gift", "boss", "20", R"({"userID": "boss", "reward": {"key": "coin", "value": 5, "count": 10}})");
  // Messages that arrive live go in front, even before a request that needs help.
  EXPECT_THAT(Rows(), ElementsAre("gift", "new", "request", "joined", "hello"));
  const auto& message = *Find("chat/messages").Child(1).Get<TeamChatMessageUIItem>();
  EXPECT_EQ(message.rectTransform->GetRect().Pivot().x, 1);  // own messages are on the right
  EXPECT_GT(message.rectTransform->GetRect().Height(), 300);
  EXPECT_FALSE(message.messageText->hasMarkup);
  // The same id with three of three senders: the request is full and its row disappears.
  Push("request", "mate", "3", Request(R"({"user_id": "a"}, {"user_id": "b"}, {"user_id": "c"})"));
  EXPECT_THAT(Rows(), ElementsAre("gift", "new", "joined", "hello"));

  // A request from an older page moves to the newest end when it changes.
  Signals::Get<TeamPreviousChatMessagesLoaded>().Dispatch(
      {TeamUtils::ConvertTeamMessageToTeamChatMessage({"old", "mate", "t1", "", "3", Request("")})});
  EXPECT_THAT(Rows(), ElementsAre("gift", "new", "joined", "hello", "old"));
  Push("old", "mate", "3", Request(R"({"user_id": "a"})"));
  EXPECT_THAT(Rows(), ElementsAre("old", "gift", "new", "joined", "hello"));

  Push("early", "newcomer", "0", "Hello");  // before the members are read again
  const auto& row = *Find("chat/messages").Child(0).Get<TeamChatMessageUIItem>();
  EXPECT_EQ(row.nameText->text, "Former member");
  // The search is for lower-case "mate", so the id becomes "newcomer" and the username stays
  // "Mate". That is the name the row has to show next.
  Backend.Answer("getMyTeam", Engine::Replace(TeamFixture::TeamJson("t1", 0), "mate", "newcomer"));
  Refresh();
  // The reference from before the refresh is still used, so the name has to change in the existing
  // row.
  EXPECT_EQ(row.nameText->text, "Mate");

  Do("tap bottom/message");
  Do("type Hi there");
  Do("key enter");
  World->Run(0.1);
  EXPECT_EQ(Backend.Queries.back().Variables["message"], "Hi there");
}

TEST_F(TeamScreensTest, AMessageStaysWithItsTeam) {
  Enter(0);
  // Opens the input, returns the draft that was waiting in it, and then types more behind it.
  const auto write = [this](const char* text) {
    Do("tap bottom/message");
    const std::string before = Engine::Keyboard::Current().Text()->text;
    Do(std::string("type ") + text);
    return before;
  };
  Backend.Refuse("teamMessageSend", "Broken");
  EXPECT_EQ(write("Hi"), "");
  Do("key enter");
  World->Run(0.5);
  // Typing "!" behind the kept "Hi" makes the next message "Hi!".
  EXPECT_EQ(write("!"), "Hi") << "what could not be sent is still there";
  Do("key enter");
  World->Run(0.5);
  // The player's own message comes back as a push. It proves that the refused "Hi!" did arrive, so
  // the draft is cleared.
  Push("late", UserUtils::UserId(), "0", "Hi!");
  EXPECT_EQ(write("again"), "") << "it was sent, and only the answer was lost";
  Backend.Latency = 3;
  Do("key enter");
  EXPECT_EQ(write("and"), "") << "it is still being sent";
  Do("key back");
  // The refusal arrives after 3 and puts "again" back into the input. The "and" that was given up
  // with the back key is not kept.
  World->Run(4);
  EXPECT_EQ(write("again"), "again");
  Backend.Latency = 0;
  Backend.Handle("getMyTeam", [](const Engine::JsonValue&) { return Engine::JsonValue(); });
  Refresh();
  EXPECT_TRUE(Engine::Keyboard::Current().IsOpen()) << "one failed refresh ends nothing";
  Backend.Answer("getMyTeam", "{}");
  Refresh();
  EXPECT_FALSE(Engine::Keyboard::Current().IsOpen()) << "the text was meant for the old team";

  Backend.Answer("getMyTeam", TeamFixture::TeamJson());
  // The refresh is answered after 1 and the chat page asked for next after about 2. Typing starts
  // at 1.5, so the page arrives while the input is open.
  Backend.Latency = 1;
  TeamManager::Instance()->UpdateTeamInformation(true, true, {}, true);  // as after joining
  World->Run(1.5);
  EXPECT_EQ(write("x"), "");
  World->Run(3);
  ASSERT_TRUE(Engine::Keyboard::Current().IsOpen()) << "the first page of the chat has come meanwhile";
  EXPECT_EQ(Engine::Keyboard::Current().Text()->text, "x");
}

TEST_F(TeamScreensTest, HelpingPaysOnceEvenIfTheChatIsLoadedAgainMeanwhile) {
  Enter(0);
  Push("a", "mate", "3", Request(""));
  Backend.Latency = 2;
  const int gold = GlobalSaveData::PlayerGold();
  Do("tap help/button");
  Backend.Latency = 0;
  // This request changes the list while the help for the first one is still under way; the reward
  // of 5 must still be paid, and once.
  Push("b", "boss", "3", R"({"health_request_user": "boss", "health_sender_users": [], "health_max": 3})");
  World->Run(3);
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + 5);
  const auto helps = [this] {
    return std::ranges::count_if(Backend.Queries,
                                 [](const BackendQuery& query) { return query.Variables["action"] == "healthSendV2"; });
  };
  EXPECT_EQ(helps(), 1);
  const auto press = [](int row) {
    Find("chat/messages").Child(row).Get<TeamChatRequestHelpUIItem>()->helpButton->Click();
  };
  // The later request is in row 0, so the one already helped is in row 1. Pressing it gives a
  // dialog and sends nothing.
  press(1);  // helped already
  EXPECT_EQ(Dialogs.size(), 1u);
  Backend.Answer("teamAction", R"({"statusCode": "1001"})");
  press(0);
  World->Run(1);
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + 5);  // refused
  press(0);                                           // and blocked for a while
  // One query for the first help and one for the refused one; the press right after the refusal
  // sent none.
  EXPECT_EQ(helps(), 2);
}

TEST_F(TeamScreensTest, TheLastLifeForARequestStillShowsItsGold) {
  int flights = 0, landings = 0;
  Signals::Get<TeamRequestPlayGoldEarnAnimationFromHelp>().AddListener(this, [&] { ++flights; });
  Signals::Get<UpdateGoldWidget>().AddListener(this, [&] { ++landings; });
  Enter(0);
  // Two of three lives are given, so the player's own is the last one.
  Push("a", "mate", "3", Request(R"({"user_id": "a"}, {"user_id": "b"})"));
  Backend.Latency = 2;
  Do("tap help/button");
  World->Run(0.1);
  Backend.Latency = 0;
  // The push that fills the request arrives before the response to the help and removes the row.
  // The gold must not depend on that row any longer.
  Push("a", "mate", "3", Request(R"({"user_id": "a"}, {"user_id": "b"}, {"user_id": "me"})"));
  EXPECT_THAT(Rows(), IsEmpty());  // before the response to the help
  EXPECT_FALSE(IsShown("TeamPanel/gold/gold"));
  // The response is due 2 after the tap. About 1.1 had passed at the check above, and this run
  // goes beyond it.
  World->Run(1.2);
  EXPECT_TRUE(IsShown("TeamPanel/gold/gold"));
  const Object& page = Find("TeamPanel");  // later children cover earlier ones
  EXPECT_GT(Find("TeamPanel/gold").SiblingIndex(), Find("TeamPanel/header").SiblingIndex());
  EXPECT_EQ(Find("TeamPanel/gold").Parent(), &page);
  World->Run(3);
  EXPECT_FALSE(IsShown("TeamPanel/gold/gold"));
  // The gold starts once and lands once, although both the push and the response tell of the same
  // help.
  EXPECT_EQ(flights, 1);
  EXPECT_EQ(landings, 1);
}

TEST_F(TeamScreensTest, WaitingLivesAreCollectedFromTheirPopup) {
  ShowsScreen("TeamFreeLivesPopup");
  PlayerHealthSaveData::_playerHealth = 3;
  // Starts the wait for the next life now, so that the count rises by the taps and not by time.
  PlayerHealthSaveData::PlayerHealthLastGained = TimeManager::GetSystemTime();
  Backend.Answer("teamAction",
                 R"({"list": [{"msg_id": "1", "username": "Mate"}, {"msg_id": "2", "username": "Boss"}]})");
  TeamManager::Instance()->GetAndUpdateTeamHealthStoreList();
  World->Run(0.2);
  Signals::Get<RequestShowTeamFreeLivesPopup>().Dispatch();
  ASSERT_TRUE(WaitFor("TeamFreeLivesPopup"));
  EXPECT_EQ(Engine::FindActive("FreeLifeRow").size(), 2u);
  // Adds the life of the first row: one row is left and the lives go from 3 to 4.
  Do("tap FreeLifeRow/add");
  EXPECT_EQ(Engine::FindActive("FreeLifeRow").size(), 1u);
  EXPECT_EQ(PlayerHealthSaveData::_playerHealth, 4);
  Do("tap FreeLifeRow/add");
  // With no row left, the popup explains that the lives have been collected.
  EXPECT_EQ(Find("content/explanation").Get<Engine::Label>()->text,
            Engine::LocalisedText{"Team/LivesCollected"}.Text());
  Do("tap TeamFreeLivesPopup/close");
}

}  // namespace
