/*
 * Plays the level race and the streak voyage through their screens and checks status, score, time
 * left and gold. The first group of tests runs against a server that behaves like the real one: it
 * restarts the game at chosen moments of a 14-day calendar, joins, wins and claims, and disturbs
 * that path with clock changes, closed games and failing answers. Both races share the test bodies
 * through the Race structure. The second group replaces the server by prepared answers and checks
 * how the popups rank and keep the players.
 */
#include "engine/base/Text.h"
#include "engine/device/DeviceState.h"
#include "engine/frame/SteppedClock.h"
#include "engine/input/Seen.h"
#include "engine/text/Label.h"
#include "events/races/LevelRaceEventManager.h"
#include "events/races/WinstreakEventManager.h"
#include "events/races/screens/LevelRaceEventPlayerUIItem.h"
#include "events/races/screens/WinstreakEventPlayerUIItem.h"
#include "foundation/signals/ScreenSignals.h"
#include "support/FakeBackend.h"
#include "support/LiveEventTest.h"
#include "support/RecordedAnalytics.h"
#include "support/ShowsScreen.h"
#include "ui/framework/UIFrame.h"

namespace {

using namespace std::chrono_literals;

// The level race and the streak voyage as a player meets them, on the server that players have.
class RacesTest : public LiveEventTest {
 protected:
  // The numbers match the userStatus in the answers of the backend, to which the status functions
  // convert.
  enum Status { NotJoined = 1, Joined, Rewarded, Closed, Lost };

  // All that differs between the two races: the names of the screens, the dates, and functions
  // that ask the manager of the race. They are plain function pointers that look up the current
  // instance with each call, so a Race stays usable after the game has been restarted.
  struct Race {
    std::string Field, Button, InfoPopup, Tutorial, Popup;
    int FirstDay, Wins;  // until the target
    int (*Status)();
    int (*Score)();
    int (*SecondsLeft)();
    int (*Gold)();  // of the player's reward
  };

  template <class Manager>
  static int StatusOf() {
    return static_cast<int>(Manager::Instance()->UserStatus());
  }
  template <class Manager>
  static int ScoreOf() {
    int index = 0;
    return Manager::Instance()->GetMyUser(index).score;
  }
  // The managers are asked instead of the labels, so a test can compare the time as a number.
  template <class Manager>
  static int SecondsLeft() {
    return Manager::Instance()->GetRemainingTimeInSeconds();
  }
  // A rank can bring several rewards; the tests compare only the gold among them.
  static int GoldIn(const std::vector<Game::MenuRewards::EventTypeAmount>& rewards) {
    int gold = 0;
    for (const auto& reward : rewards)
      if (reward.EventRewardType == Game::EventSystem::ProgressiveEvent::EventRewardType::Gold) gold += reward.Amount;
    return gold;
  }

  const Race LevelRace{LevelRaceEventManager::Names::Field,
                       "LevelRaceButton",
                       "LevelRaceEvent_InfoPopup",
                       "LevelRaceEvent_TutorialPanel",
                       "LevelRaceEvent_Popup",
                       1,
                       15,
                       &StatusOf<LevelRaceEventManager>,
                       &ScoreOf<LevelRaceEventManager>,
                       &SecondsLeft<LevelRaceEventManager>,
                       [] {
                         // The reward follows from the rank at the moment of the call, so tests
                         // read it before they claim.
                         const int rank = LevelRaceEventManager::GetUserRank(UserUtils::UserId());
                         return GoldIn(LevelRaceEventManager::Instance()->GetRewardTypesAndAmounts()[rank]);
                       }};
  const Race Voyage{WinstreakEventManager::Names::Field,
                    "StreakVoyageButton",
                    "WinStreakEvent_InfoPopup",
                    "WinStreakEvent_TutorialPanel",
                    "WinstreakEvent_Popup",
                    8,
                    4,
                    &StatusOf<WinstreakEventManager>,
                    &ScoreOf<WinstreakEventManager>,
                    &SecondsLeft<WinstreakEventManager>,
                    [] { return GoldIn(WinstreakEventManager::Instance()->GetRewardTypeAndAmountForRank()); }};

  RacesTest() {  // No other event opens popups by itself.
    SetRemote("AutoPopupMaxCountAtOnce", "0");
    SetRemote("ProgressiveEventStartLevel", "1000");
    // Both races have to be listed, as the tests expect each of them to open its popups by itself.
    SetRemote("ManagerPriorities", R"({"LevelRace":100,"WinStreakEvent":101})");
  }

  // Also serves as a restart in the middle of a test: what was not saved or known to the server is
  // gone. The five seconds let the popups that open by themselves appear.
  bool StartAt(DateTime utc, std::chrono::hours localOffset = {}) {
    if (!RestartLiveAt(utc, localOffset)) return false;
    World->Run(5);
    return true;
  }
  // The calendar turns every 14 days.
  static DateTime RunOf(const Race& race, int turn) { return Day(14 * turn + race.FirstDay, std::chrono::minutes(0)); }

  // An hour before the race begins for the first time.
  bool ReachLevel60Before(const Race& race) {
    if (!StartAt(RunOf(race, 0) - std::chrono::hours(1))) return false;
    // The level has to be saved, because the tests go on with StartAt, which restarts the game.
    Do("debug level 60");
    SaveManager::SaveAll();
    return true;
  }

  // The invitation may already be open, and the tutorial does not appear with every join, so both
  // are handled only when needed. It ends in the menu with the popup closed.
  void Join(const Race& race) {
    if (!IsOpen(race.InfoPopup)) Do("tap " + race.Button);
    ASSERT_TRUE(WaitFor(race.InfoPopup));
    Do("tap " + race.InfoPopup + "/join");
    World->Run(3);
    if (IsOpen(race.Tutorial)) Do("tap " + race.Tutorial + "/panel");
    ASSERT_TRUE(WaitFor(race.Popup));
    EXPECT_EQ(race.Status(), Joined);
    Do("tap " + race.Popup + "/close");
    World->Run(1);
  }
  void Win(int levels) {
    // Reports the wins without playing the levels, all at once, and then gives the game time to
    // send them and show the result.
    for (; levels > 0; --levels) Signals::Get<LevelFinished>().Dispatch(true);
    World->Run(5);
  }
  // With the reward popup, if it has not opened by itself.
  void Claim(const Race& race) {
    // Both values are read before the claim, since the next race can take the place of this one as
    // soon as the reward is collected.
    const int gold = GlobalSaveData::PlayerGold(), prize = race.Gold();
    EXPECT_GT(prize, 0);
    if (!IsOpen(race.Popup)) Do("tap " + race.Button);
    ASSERT_TRUE(WaitFor(race.Popup));
    Do("tap " + race.Popup + "/collect");
    ASSERT_TRUE(CollectRewardPopup());
    World->Run(5);
    EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + prize);
  }
};

TEST_F(RacesTest, JoinedWonAndPaidOnceWhateverHappensMeanwhile) {
  ShowsScreen("LevelRaceEvent_InfoPopup");
  ShowsScreen("LevelRaceEvent_TutorialPanel");
  ShowsScreen("LevelRaceEvent_Popup");
  ShowsScreen("WinStreakEvent_InfoPopup");
  ShowsScreen("WinStreakEvent_TutorialPanel");
  ShowsScreen("WinstreakEvent_Popup");
  // What happens when just one win is missing. None of it may change the status or the score, and
  // the reward must still be paid exactly once. The two faults of the server only take effect with
  // the claim.
  const struct {
    const char* Name;
    std::function<void(const Race&)> Happen;
  } cases[] = {
      {"nothing", [](const Race&) {}},
      {"midnight", [](const Race&) { Engine::SkipSteppedClock(1800); }},
      {"summer time begins", [](const Race&) { Time::UseSteppedClock(Time::Utc(), 1h); }},
      {"the clock is set back", [](const Race&) { Time::UseSteppedClock(Time::Utc() - 5h); }},
      {"the game is closed for hours", [this](const Race&) { EXPECT_TRUE(StartAt(Time::Utc() + 3h)); }},
      {"the answer to the claim is lost",
       [this](const Race& race) { Do(Format("debug server answer {}/getReward lost", race.Field)); }},
      {"the answer to the claim makes no sense",
       [this](const Race& race) {
         Do(Format(R"(debug server answer {}/getReward says {"statusCode": 2147483647})", race.Field));
       }},
  };
  ASSERT_TRUE(ReachLevel60Before(LevelRace));
  // The turn grows with each row, and the voyage runs a week after the level race. So time moves
  // on with each round, and every race is a new one: days 1, 8, 15, 22 and so on.
  for (int turn = 0; const auto& row : cases) {
    for (const Race& race : {LevelRace, Voyage}) {
      SCOPED_TRACE(Format("{}: {}", race.Button, row.Name));
      const DateTime begin = RunOf(race, turn);
      // A quarter of an hour before midnight, so that the skipped half hour leads into the next
      // day and summer time does the same for the local date.
      ASSERT_TRUE(StartAt(begin + 23h + 45min));
      Join(race);
      Win(race.Wins - 1);
      EXPECT_EQ(race.Score(), race.Wins - 1);
      row.Happen(race);
      World->Run(20);
      EXPECT_EQ(race.Status(), Joined);
      EXPECT_EQ(race.Score(), race.Wins - 1);
      Win(1);
      ASSERT_EQ(race.Status(), Rewarded);
      // A race lasts three days from its beginning, whatever was done to the clock meanwhile. The
      // tolerance covers the seconds that pass between the answers of the server.
      EXPECT_NEAR(race.SecondsLeft(), std::chrono::duration<double>(begin + std::chrono::days(3) - Time::Utc()).count(),
                  6);
      Claim(race);
      EXPECT_EQ(race.Status(), NotJoined);
      EXPECT_TRUE(IsOpen(race.InfoPopup)) << "the next race";
    }
    ++turn;
  }
}

TEST_F(RacesTest, WhoeverJoinsARaceThatHasJustEndedIsToldSo) {
  SetRemote("RushEventUnlockLevel", "1000");  // the banner would invite to it first
  ASSERT_TRUE(ReachLevel60Before(LevelRace));
  for (const Race& race : {LevelRace, Voyage})
    for (const bool isInBanner : {false, true}) {
      SCOPED_TRACE(race.Button + (isInBanner ? " in the banner" : ""));
      // The flag doubles as the number of the turn, so the two rounds of a race do not meet the
      // same run.
      const DateTime end = RunOf(race, isInBanner) + std::chrono::days(3);
      ASSERT_TRUE(StartAt(end - 30s));
      std::string message;
      Signals::Get<RequestDialogPanel>().AddListener(this, [&](const std::string& text) { message = text; });
      if (!IsOpen(race.InfoPopup)) Do("tap " + race.Button);
      ASSERT_TRUE(WaitFor(race.InfoPopup));
      if (isInBanner) {
        // The banner is part of the screen before a level, so the invitation has to be out of the
        // way first.
        Do("tap " + race.InfoPopup + "/close");
        World->Run(1);
        Do("tap MenuPanel/play");
      }
      // The invitation closes when the game has heard of the end, and the banner stays.
      World->Run(std::chrono::duration<double>(end - Time::Utc()).count() + (isInBanner ? 5 : 0));
      Do("tap " + (isInBanner ? "join/frame/button" : race.InfoPopup + "/join"));
      World->Run(3);
      EXPECT_EQ(message, "This race is over. Good luck in the next one!");
      EXPECT_EQ(race.Status(), Closed);
      // A refused join must not leave the input blocked behind the message.
      EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
      EXPECT_TRUE(Engine::FindActive("join/frame/button").empty());
    }
}

TEST_F(RacesTest, AClaimIsGrantedOnceThoughTheGameWasClosedBeforeTheAnswer) {
  ASSERT_TRUE(ReachLevel60Before(LevelRace));
  // After a lost answer the server regards the reward as paid, while after a 503 it does not. The
  // game cannot tell these apart when it is closed, so the next start has to find out.
  for (int turn = 0; const char* fault : {"lost", "503"}) {  // paid, or not
    for (const Race& race : {LevelRace, Voyage}) {
      SCOPED_TRACE(Format("{}: {}", race.Button, fault));
      ASSERT_TRUE(StartAt(RunOf(race, turn) + 12h));
      Join(race);
      Win(race.Wins);
      ASSERT_EQ(race.Status(), Rewarded);
      const int gold = GlobalSaveData::PlayerGold(), prize = race.Gold();
      // The save from before the claim, so that the gold on the device does not include the prize.
      SaveManager::SaveAll();
      Do("tap " + race.Button);
      ASSERT_TRUE(WaitFor(race.Popup));
      Do(Format("debug server answer {}/getReward {}", race.Field, fault));
      Do("tap " + race.Popup + "/collect");
      // The first start settles the claim: by claiming again if the race still offers its reward,
      // otherwise through the popup that brings the paid reward. The second start proves that
      // nothing is granted again.
      for (int starts = 0; starts < 2; ++starts) {
        ASSERT_TRUE(StartAt(Time::Utc() + 1min));
        if (starts == 0 && race.Status() == Rewarded) {
          Claim(race);
          SaveManager::SaveAll();
        } else if (starts == 0) {
          EXPECT_TRUE(CollectRewardPopup());
        }
        World->Run(10);
        EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + prize);
      }
    }
    ++turn;
  }
}

TEST_F(RacesTest, AClaimIsRepeatedUntilItArrives) {
  ASSERT_TRUE(ReachLevel60Before(LevelRace));
  ASSERT_TRUE(StartAt(RunOf(LevelRace, 0) + 12h));
  Join(LevelRace);
  Win(LevelRace.Wins);
  const int gold = GlobalSaveData::PlayerGold(), prize = LevelRace.Gold();
  // Lets the claim and the query of the leaderboard fail together, so the game cannot learn the
  // outcome in a roundabout way either.
  const auto fail = [this] {
    for (const char* action : {"getReward", "leaderboard"})
      Do(Format("debug server answer {}/{} 503", LevelRace.Field, action));
  };
  World->Run(10);
  Do("tap " + LevelRace.Button);
  ASSERT_TRUE(WaitFor(LevelRace.Popup));
  World->Run(1);
  fail();
  Do("tap " + LevelRace.Popup + "/collect");
  // The faults are renewed every tenth of a second for ten seconds, so that repeated requests in
  // this time fail as well.
  for (int i = 0; i < 100; ++i) {
    World->Run(0.1);
    fail();
  }
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold);
  EXPECT_EQ(LevelRace.Status(), Rewarded);
  EXPECT_FALSE(IsOpen(LevelRace.Popup)) << "the player can go on";
  // No more faults are set from here on. The reward has to arrive without another tap, and the
  // minute after it shows that later repetitions pay nothing.
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("BaseRewardEarnPopup"); }, 60) && CollectRewardPopup());
  World->Run(60);
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + prize);
}

TEST_F(RacesTest, ALevelThatWasClosedEndsTheStreakOfTheVoyage) {
  ASSERT_TRUE(ReachLevel60Before(Voyage));
  ASSERT_TRUE(StartAt(RunOf(Voyage, 0) + 12h));
  Join(Voyage);
  Win(2);
  // The level is entered but never finished. The restart therefore has to count it as lost, which
  // takes the streak from 2 to 0 but leaves the player in the race. The second start checks that
  // this lasts.
  ASSERT_TRUE(TapIntoLevel());
  for (int starts = 0; starts < 2; ++starts) {
    ASSERT_TRUE(StartAt(Time::Utc() + 1min));
    EXPECT_EQ(Voyage.Status(), Joined);
    EXPECT_EQ(Voyage.Score(), 0);
  }
}

TEST_F(RacesTest, AnInvitationEndsWithTheRace) {
  ASSERT_TRUE(ReachLevel60Before(LevelRace));
  for (const Race& race : {LevelRace, Voyage}) {
    ASSERT_TRUE(StartAt(RunOf(race, 0) + std::chrono::days(3) - 20s));
    ASSERT_TRUE(WaitFor(race.InfoPopup));
    // Less than 20 seconds are left, so the end falls into this stretch with the invitation open.
    World->Run(30);
    EXPECT_EQ(race.Status(), Closed);
    EXPECT_FALSE(IsOpen(race.InfoPopup));
    EXPECT_TRUE(Engine::FindActive(race.Button).empty());
  }
}

TEST_F(RacesTest, AfterTheEndARewardWaitsAndTheResultOfAnUnfinishedRaceIsShownOnce) {
  ASSERT_TRUE(ReachLevel60Before(LevelRace));
  for (const bool isFinished : {false, true}) {
    for (const Race& race : {LevelRace, Voyage}) {
      SCOPED_TRACE(Format("{}: {}", race.Button, isFinished));
      // The unfinished races use the first turn and the finished ones the second, so no race
      // carries over what was done in another.
      const DateTime begin = RunOf(race, isFinished);
      ASSERT_TRUE(StartAt(begin + 12h));
      Join(race);
      Win(isFinished ? race.Wins : 1);
      ASSERT_TRUE(StartAt(begin + std::chrono::days(3) + 1h));
      ASSERT_TRUE(WaitFor(race.Popup)) << "opens by itself";
      if (isFinished) {
        Claim(race);
      } else {
        EXPECT_FALSE(Engine::FindActive(race.Popup + "/finished").empty());
        Do("tap " + race.Popup + "/return");
        World->Run(5);
        EXPECT_FALSE(IsOpen(race.InfoPopup));
        // A result that has been seen must not open again after a restart.
        ASSERT_TRUE(StartAt(Time::Utc() + 1h));
        World->Run(5);
        EXPECT_FALSE(IsOpen(race.Popup));
      }
      // Closed and not NotJoined, as after a claim during the race: the three days are over, so no
      // next race is on offer.
      EXPECT_EQ(race.Status(), isFinished ? Closed : Lost);
      EXPECT_TRUE(Engine::FindActive(race.Button).empty());
      EXPECT_FALSE(IsOpen(race.InfoPopup)) << "there is nothing to join";
    }
  }
}

// Everything by touches, but for the links in the levels.
TEST_F(RacesTest, AVoyageFromTheInvitationToTheNextStage) {
  ASSERT_TRUE(ReachLevel60Before(Voyage));
  ASSERT_TRUE(StartAt(RunOf(Voyage, 0) + 12h));
  RecordedAnalytics analytics;
  ASSERT_TRUE(WaitFor(Voyage.InfoPopup)) << "invites by itself";
  Join(Voyage);
  for (int wins = 1; wins <= Voyage.Wins; ++wins) {
    ASSERT_TRUE(TapIntoLevel());
    Do("debug win");
    ASSERT_TRUE(World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60) && LeaveSuccessPanel());
    // The flames fly to the button after each win but the last one, where the popup opens instead.
    // The waiting is therefore expected to succeed for wins 1 to 3 and to run out for the fourth.
    const Object& flames = *Engine::FindActive("StreakVoyageButton/floatingReward/items").at(0);
    EXPECT_EQ(World->RunUntil([&] { return flames.ChildCount() > 0; }, 5), wins < Voyage.Wins);
    World->Run(6);
    EXPECT_EQ(Voyage.Score(), wins);
    EXPECT_EQ(IsOpen(Voyage.Popup), wins == Voyage.Wins);
  }
  Claim(Voyage);
  ASSERT_TRUE(WaitFor(Voyage.InfoPopup));
  EXPECT_EQ(Engine::FindActive(Voyage.InfoPopup + "/ribbon/label").at(0)->Get<Engine::Label>()->text,
            "Streak Voyage II");
  EXPECT_TRUE(analytics.EconomyAddsUp());
  EXPECT_THAT(analytics.Clicks(),
              testing::IsSupersetOf(
                  {"streak_voyage_info_popup/join", "streak_voyage_popup/exit_button", "streak_voyage_popup/claim"}));
  std::vector<std::string> moments;
  // Other events report under the same name, so the type picks out those of the voyage.
  for (const Engine::JsonValue& event : analytics.Named("event"))
    if (event["event_type"] == "winstreak_event") moments.push_back(*event["mission_status"].AsText());
  EXPECT_THAT(moments, testing::ElementsAre("start", "finished", "claimed"));
  // Joining the next stage comes after the check above, so its own start is not among the moments.
  Join(Voyage);
}

TEST_F(RacesTest, TheLevelRaceComesWithItsLevelAndNeedsAConnection) {
  ASSERT_TRUE(StartAt(RunOf(LevelRace, 0) + 12h));
  Do("debug level 23");
  // The first win leads from level 23 to 24, where neither invitation nor button may appear; the
  // second reaches 25 and brings both.
  for (const bool isUnlocked : {false, true}) {
    ASSERT_TRUE(WinLevel());
    World->Run(10);
    EXPECT_EQ(IsOpen(LevelRace.InfoPopup), isUnlocked);
    EXPECT_EQ(!Engine::FindActive(LevelRace.Button).empty(), isUnlocked);
  }
  Do("tap " + LevelRace.InfoPopup + "/close");
  // Cut only after the race has been offered, so the button is there to be tapped and has to ask
  // for a connection.
  Engine::DeviceState::Current().network = Engine::Reachability::None;
  World->Run(3);
  Do("tap " + LevelRace.Button);
  EXPECT_TRUE(WaitFor("InternetNeededPopup"));
}

// The popups with answers of the backend that the server seldom gives. The player is "a", the rivals "b" and so on.
class RacePopupsTest : public LiveEventTest {
 protected:
  // The player needs the real id so that the managers recognise their own user; for a rival the
  // letter is enough.
  static std::string IdOf(char name) { return name == 'a' ? UserUtils::UserId() : std::string(1, name); }
  // Each member is one letter followed by the score, with a space between members: "a5 b4" becomes
  // a with 5 and b with 4, in the order given. The order matters, as some cases are about who is
  // listed first.
  static std::string Group(const std::string& members) {  // "a5 b4"
    std::string users;
    for (const std::string_view member : Engine::Split(members, ' '))
      users += Format(R"({}{"userID": "{}", "username": "{}", "score": {}})", users.empty() ? "" : ", ",
                      IdOf(member[0]), member[0], member.substr(1));
    return users;
  }
  // The names with their ranks, in the order of the lanes.
  template <class Item>
  static std::string Lanes(const std::string& popup) {
    // Lanes without a user are skipped. A player in rank 2 and a rival b in rank 1 give "a2 b1".
    std::string lanes;
    for (const Item* item : UIFrameHelper::UIFrame->FindScreen(popup)->GetObject().GetAllInChildren<Item>())
      if (!item->UserID.empty()) lanes += Format("{}{}{}", lanes.empty() ? "" : " ", item->Username, item->Rank);
    return lanes;
  }
  // Sets the answer first and then asks for the leaderboard, so the manager takes in exactly this
  // text. The second of running lets an open popup follow.
  template <class Manager>
  void Fetch(FakeBackend& backend, const std::string& answer) {
    backend.Answer(Manager::Names::Field, answer);
    Manager::Instance()->GetLeaderboard(true, false);
    World->Run(1);
  }

  FakeBackend Backend;
};

TEST_F(RacePopupsTest, TheVoyageHasOneLeader) {
  ASSERT_TRUE(BeginAtLevel(60, Day(0)));
  // Equal scores share a rank, except at the top, where only one may lead. With b4 c4 d3 a3 e1, b
  // is first and c second despite equal scores, d and a share the third rank, and e is fourth. The
  // player's lane comes first whatever the rank. A named winner leads even if listed later.
  const struct {
    const char *Members, *Winner, *Lanes;
    int Step = 1;
  } cases[] = {
      {"a5 b4 c4 d2", "", "a1 b2 c2 d3"},
      {"b4 c4 d3 a3 e1", "", "a3 b1 c2 d3 e4"},
      {"b5 a5", "", "a2 b1"},
      {"a5 b5", "b", "a2 b1"},  // whoever has won
      {"a1 b0 c0 d0", "", "a1 b2 c2 d2", 2},
      {"b3 a0 c0", "", "a2 b1 c2", 3},
  };
  const auto answer = [](int status, const auto& row) {
    return Format(R"({"statusCode": 0, "userStatus": {}, "userStep": {}, "groupID": "g", "remainingTime": 900,
      "winnerUser": "{}", "leaderboardRewards": [{"target": 6}, {"target": 8}, {"target": 9}],
      "leaderboardUsers": [{}]})",
                  status, row.Step, row.Winner, Group(row.Members));
  };
  for (const auto& row : cases) {
    // Starts each row from a race that is not joined, since the leader is remembered between the
    // answers of a joined one, as the loop at the end shows.
    Fetch<WinstreakEventManager>(Backend, answer(1, row));
    Fetch<WinstreakEventManager>(Backend, answer(2, row));
    Signals::Get<RequestShowWinstreakEventPopup>().Dispatch(false);
    ASSERT_TRUE(WaitFor("WinstreakEvent_Popup"));
    if (*row.Winner) Fetch<WinstreakEventManager>(Backend, answer(3, row));
    EXPECT_EQ(Lanes<WinstreakEventPlayerUIItem>("WinstreakEvent_Popup"), row.Lanes) << row.Members;
  }

  // Who was there first leads among equals, until somebody is better.
  for (const auto& [members, lanes] :
       {std::pair("a4 b2", "a1 b2"), {"b4 a4", "a1 b2"}, {"b5 a4", "a2 b1"}, {"a5 b5", "a2 b1"}, {"a1 b0", "a1 b2"}}) {
    // These answers build on each other. With b4 a4, a keeps the lead won in the answer before,
    // although b is listed first; b takes it with 5 to 4 and then keeps it at 5 to 5. Five
    // characters cover the first two lanes.
    Fetch<WinstreakEventManager>(Backend, answer(2, std::remove_cvref_t<decltype(cases[0])>{members, "", lanes, 3}));
    EXPECT_EQ(Lanes<WinstreakEventPlayerUIItem>("WinstreakEvent_Popup").substr(0, 5), lanes) << members;
  }
}

TEST_F(RacePopupsTest, WhoHasLostIsInvitedAgainHoweverManyPopupsWereBefore) {
  ASSERT_TRUE(BeginAtLevel(60, Day(0)));
  // Status 5 is Lost: b has reached the target of 15 while the player has 1.
  Fetch<LevelRaceEventManager>(Backend, Format(R"({"statusCode": 0, "userStatus": 5, "userWinCount": 1,
      "groupID": "g", "remainingTime": 900, "leaderboardRewards": {"target": 15}, "leaderboardUsers": [{}]})",
                                               Group("b15 a1")));
  Signals::Get<RequestShowLevelRaceEventPopup>().Dispatch(false);
  ASSERT_TRUE(WaitFor("LevelRaceEvent_Popup"));
  // Uses up all the room for popups that open by themselves. The invitation after a tap on return
  // must not depend on it.
  LevelRaceEventManager::Instance()->IsAutoUIActive = true;
  while (EventSystemController::TakeRoomForPopup()) continue;
  Do("tap LevelRaceEvent_Popup/return");
  EXPECT_TRUE(WaitFor("LevelRaceEvent_InfoPopup"));
}

TEST_F(RacePopupsTest, AnOpenPopupStaysWithItsRaceWhenTheNextOneBegins) {
  ASSERT_TRUE(BeginAtLevel(60, Day(0)));
  const auto fetch = [this](int event, int status, const std::string& group) {
    Fetch<LevelRaceEventManager>(Backend, Format(R"({"statusCode": 0, "userStatus": {}, "eventID": {},
        "userWinCount": 1, "remainingTime": 900, "leaderboardRewards": {"target": 15}, {}})",
                                                 status, event, group));
  };
  // The player has joined event 1 and is second, which is what the popup has to go on showing.
  fetch(1, 2, Format(R"("groupID": "g", "leaderboardUsers": [{}])", Group("b3 a1")));
  Signals::Get<RequestShowLevelRaceEventPopup>().Dispatch(false);
  ASSERT_TRUE(WaitFor("LevelRaceEvent_Popup"));
  const auto isShown = [](const char* part) {
    return !Engine::FindActive(Format("LevelRaceEvent_Popup/{}", part)).empty();
  };
  EXPECT_TRUE(isShown("timer") && isShown("play"));
  // The answer already speaks of event 2, which the player has not joined and which has no group.
  // The open popup must show its own race as finished, with the old lanes, instead of turning
  // empty.
  fetch(2, 1, R"("groupID": "")");
  EXPECT_FALSE(isShown("timer") || isShown("play"));
  EXPECT_TRUE(isShown("finished") && isShown("return"));
  EXPECT_EQ(Lanes<LevelRaceEventPlayerUIItem>("LevelRaceEvent_Popup"), "a2 b1");
}

TEST_F(RacePopupsTest, FinishersOfTheLevelRaceKeepTheirRanks) {
  ASSERT_TRUE(BeginAtLevel(60, Day(0)));
  // The first winner is always x, who is not among the members, so rank 1 can stay free in the
  // lanes. The second is the given letter, turned into an id.
  const auto fetch = [this](const char* members, const char* second, const char* group = "g") {
    Fetch<LevelRaceEventManager>(
        Backend, Format(R"({"statusCode": 0, "userStatus": 2, "userWinCount": 3, "groupID": "{}", "remainingTime": 900,
          "winnerUsers": {"winner1": "x", "winner2": "{}"}, "leaderboardRewards": {"target": 15},
          "leaderboardUsers": [{}]})",
                        group, IdOf(*second), Group(members)));
  };
  // As second winner, b is shown with rank 2 although it heads the list. The others are ranked by
  // their place in the list, so c is shown as second too and a as third.
  fetch("b13 c12 a3", "b");  // the backend has stopped counting the wins of b
  Signals::Get<RequestShowLevelRaceEventPopup>().Dispatch(false);
  ASSERT_TRUE(WaitFor("LevelRaceEvent_Popup"));
  EXPECT_EQ(Lanes<LevelRaceEventPlayerUIItem>("LevelRaceEvent_Popup"), "a3 b2 c2");
  // Now a and c have caught up to 14, but b still keeps rank 2 from the list of winners.
  fetch("b15 a14 c14", "b");
  EXPECT_EQ(Lanes<LevelRaceEventPlayerUIItem>("LevelRaceEvent_Popup"), "a2 b2 c3");
  // Another group makes the ranks start anew: d, a and e are first, second and third by score, and
  // nothing remains of b.
  fetch("d4 a1 e0", "x", "the next one");  // which another device has joined
  EXPECT_EQ(Lanes<LevelRaceEventPlayerUIItem>("LevelRaceEvent_Popup"), "a2 d1 e3");
}

}  // namespace
