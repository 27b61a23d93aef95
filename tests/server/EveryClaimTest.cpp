// Whatever the backend pays arrives once, and whoever asks to join is in once, whatever happens to the answer.
#include <map>

#include "app/game/SceneReload.h"
#include "engine/draw/Screen.h"
#include "engine/frame/SteppedClock.h"
#include "events/races/BadgeRaceEventManager.h"
#include "events/races/LevelRaceEventManager.h"
#include "events/races/WinstreakEventManager.h"
#include "events/team_battle/TeamBattleEventManager.h"
#include "events/team_progressive/TeamProgressiveEventManager.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"
#include "server/core/Operation.h"
#include "server/teams/TeamChat.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/leaderboards/ui/WeeklyLeaderboardContainer.h"
#include "social/teams/TeamManager.h"
#include "support/LiveEventTest.h"
#include "support/RecordedAnalytics.h"
#include "ui/framework/UIFrame.h"
#include "ui/menu/pager/MainMenuPages.h"

namespace {

// A team mate who gives something to the player's team, or asks it for lives.
std::string MateOf(Server::Call& call, const std::string& teamId) {
  // The first approved member other than the caller is taken, so someone whose request to join is
  // still open is passed over. Without such a member the refusal ends the operation that asked.
  for (const auto& [id, member] : Server::Teams(call).MembersOf(teamId))
    if (id != call.PlayerId && member.Status == Server::ApprovedStatus) return id;
  throw Server::Refusal("The player has no team mate");
}
// OpenTeamPage calls this by its name as a mutation. The old messages go first and the gift is
// posted last, so the gift is on the page that the game then shows.
const Server::Operation GiveToTeam("testGiveToTeam", [](Server::Call& call) {
  const std::string team = Server::Teams(call).TeamOf(call.PlayerId);
  const Engine::JsonValue reward = Engine::JsonValue::Members{{"key", "coin"}, {"value", 1}, {"count", 50}};
  Server::TeamChat chat(call);
  for (const Server::TeamMessage& other : chat.Page(team, 100))  // requests for lives can push it out of view
    if (other.message_type != Server::TeamMessageTypes::Gift)    // the game may show that of another mate already
      call.Records.Remove<Server::TeamMessage>(other.msg_id);
  chat.PostGift(team, MateOf(call, team), reward, Server::Teams(call).Now());
  return true;
});
// The request is made in the name of the mate, not of the caller, because GivenLife needs a
// request that the player can answer.
const Server::Operation AskForLives("testAskForLives", [](Server::Call& call) {
  const std::string team = Server::Teams(call).TeamOf(call.PlayerId);
  Server::TeamChat(call).RequestLives(team, MateOf(call, team), Server::Teams(call).Now());
  return true;
});

class EveryClaimTest : public LiveEventTest {
 protected:
  EveryClaimTest() {  // No other event opens popups by itself.
    // An unlock level of 9999 is far above the levels that the tests set, such as 60 or 651, so
    // these events stay locked.
    for (const char* event : {"SevenStreakEventUnlockLevel", "RushEventUnlockLevel", "ProgressiveEventStartLevel"})
      SetRemote(event, "9999");
    for (const char* event :
         {"MultiBundleOfferActive", "ChainRewardsEventActive", "JourneyPassIsActive", "LimitedTimeOffersEventIsActive"})
      SetRemote(event, "false");
    SetRemote("WeeklyLeaderboardActive", "true");
  }

  // Earn runs before the fault is set and before the analytics are cleared, so only what Claim
  // causes is disturbed and counted.
  struct Reward {
    const char *Operation, *Reason;  // of the claim on the server, and of the grant
    int Day;                         // on which it can be earned, every second week
    std::function<void()> Earn, Claim;
  };

  // This serves for the first start and for each later one within a test. The eight seconds let
  // the game get through its start before a test acts on it.
  bool StartAt(DateTime utc) {
    if (!BeginLiveAt(utc)) return false;
    World->Run(8);
    return true;
  }
  // The loop looks for the popup every half second until the time is over, so several rewards in a
  // row are all collected. The tap lands 700 below the middle: at a height of 1920 that is 960 +
  // 700 = 1660.
  void CollectPopups(double seconds) {
    for (const double end = Engine::Time::Real() + seconds; Engine::Time::Real() < end; World->Run(0.5))
      if (IsOpen("BaseRewardEarnPopup")) Do(Format("tap 540 {}", Engine::Screen::Current().Height() / 2 + 700));
  }
  // Everything that was granted for a reason, by item.
  std::map<std::string, std::int64_t> Granted(const std::string& reason) const {
    // Amounts are added up rather than listed, so a second grant shows as a larger number: 50
    // coins granted twice give 100. Events that take something away have another diff_type and are
    // left out.
    std::map<std::string, std::int64_t> items;
    for (const Engine::JsonValue& event : _analytics.Named("diff"))
      if (event["reason"] == reason && event["diff_type"] == "source")
        items[*event["item_id"].AsText()] += *event["item_amount"].AsWhole();
    return items;
  }

  // Each row earns the reward anew, disturbs the claim in its own way and then compares what was
  // granted with the undisturbed first row. Both a missing and a doubled grant make the maps
  // differ.
  void ExpectOneGrantWhateverHappens(const Reward& reward) {
    // Starting half a day before the event lets the level be set and saved before the event
    // begins.
    ASSERT_TRUE(StartAt(Day(reward.Day) - std::chrono::hours(12)));
    Do("debug level 60");
    SaveManager::SaveAll();
    // Without Closed the game goes on running. Zero hours means a restart at once, and fifteen
    // days a restart when the next round of a fortnightly event has already begun.
    const struct {
      const char *Name, *Fault;
      bool IsReloaded = false;
      std::optional<std::chrono::hours> Closed = {};  // right after the request has left
    } cases[] = {
        {"nothing happens", "late 0"},
        {"the answer is lost", "lost"},
        {"an error", "503"},
        {"the scene is reloaded", "late 3", true},
        {"the game is killed", "lost", false, std::chrono::hours(0)},
        {"two weeks away", "lost", false, std::chrono::hours(15 * 24)},
        {"two weeks away after an error", "503", false, std::chrono::hours(15 * 24)},
    };
    // Each row needs a round that has not begun, so the date moves on in steps of 14 days. After a
    // row that was away for 15 days it moves twice: day 1, then 15, then 29.
    DateTime begin = Day(reward.Day);
    // The first row fills this, so it has to stay the one without a fault. The amounts are not
    // written down here and can change with the configuration.
    std::map<std::string, std::int64_t> expected;
    for (const auto& row : cases) {
      SCOPED_TRACE(row.Name);
      while (begin < Time::Utc()) begin += std::chrono::days(14);
      ASSERT_TRUE(StartAt(begin));
      reward.Earn();
      // A game that is killed later starts from this save, in which the reward is earned but not
      // yet claimed.
      SaveManager::SaveAll();
      // Whatever was granted while earning would otherwise be counted with the claim.
      _analytics.Clear();
      // The fault waits for the next request of this operation, so it must be set before Claim
      // sends one.
      Do(Format("debug server answer {} {}", reward.Operation, row.Fault));
      reward.Claim();
      // Half a second lets the request leave, yet is shorter than the three seconds of the late
      // answer, which therefore arrives after the reload has begun.
      World->Run(0.5);
      if (row.IsReloaded) Engine::Loop::Of<SceneReload>().Begin();
      if (row.Closed) ASSERT_TRUE(StartAt(Time::Utc() + *row.Closed));
      // A lost answer is noticed only after some seconds, so a minute leaves time for the claim to
      // be repeated.
      CollectPopups(60);
      if (expected.empty()) expected = Granted(reward.Reason);
      EXPECT_FALSE(expected.empty());
      EXPECT_EQ(Granted(reward.Reason), expected);
      // Another start shows whether the claim was really settled in the save. The analytics are
      // not cleared here, so a repeated grant would raise the totals.
      ASSERT_TRUE(StartAt(Time::Utc() + std::chrono::minutes(1)));
      CollectPopups(10);
      EXPECT_EQ(Granted(reward.Reason), expected) << "after the next start";
      TakeErrors();  // of answers that were refused
    }
  }

  // All wins are dispatched within one frame, and only then does the game get time to send them.
  void Win(int levels) {
    for (; levels > 0; --levels) Signals::Get<LevelFinished>().Dispatch(true);
    World->Run(5);
  }
  // A failed ASSERT leaves only this function, so the caller goes on after a popup that has not
  // appeared.
  void Collect(const std::string& popup) {
    ASSERT_TRUE(WaitFor(popup));
    Do("tap " + popup + "/collect");
  }
  template <class Manager>
  void JoinRaceAndWin(int levels) {
    // The join has to be answered before the wins are dispatched, since only the levels of a
    // player in the race count.
    Manager::Instance()->TryJoin();
    World->Run(3);
    Win(levels);
  }
  template <class Manager, class RequestPopup>
  void ExpectOneGrantOfRace(const char* operation, const char* reason, int day, int levels, const char* popup) {
    // The request signal opens the popup, and the tap on its collect button is what sends the
    // claim.
    ExpectOneGrantWhateverHappens({operation, reason, day, [=, this] { JoinRaceAndWin<Manager>(levels); },
                                   [=, this] {
                                     Signals::Get<RequestPopup>().Dispatch(false);
                                     Collect(popup);
                                   }});
  }
  void OpenTeamPage(const char* serverOperation) {
    // The team comes first because the server operation looks up the team of the player and a mate
    // in it. The page is opened after the query, and the pause lets the message appear before
    // Claim taps on it.
    ASSERT_TRUE(JoinTeam());
    MarketingSDK::BackendServiceManager().SendQuery(Format("mutation { {} }", serverOperation), {}, 8, {});
    Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Team, false);
    World->Run(3);
  }
  static WeeklyLeaderboardContainer& WeeklyBoard() {
    // The board is looked up at each call, because a restart or a reload replaces the objects of
    // the scene and a kept reference would dangle.
    return *UIFrameHelper::UIFrame->GetObject().GetAllInChildren<WeeklyLeaderboardContainer>(true).at(0);
  }

 private:
  RecordedAnalytics _analytics;
};

TEST_F(EveryClaimTest, LevelRace) {
  ExpectOneGrantOfRace<LevelRaceEventManager, RequestShowLevelRaceEventPopup>(
      "levelRaceAction/getReward", "levelrace_event", 1, 15, "LevelRaceEvent_Popup");
}

// The other device has ended before it could save the answer.
TEST_F(EveryClaimTest, ARewardThatWasPaidToAnotherDeviceIsGrantedHere) {
  ASSERT_TRUE(StartAt(Day(1)));
  Do("debug level 60");
  LevelRaceEventManager::Instance()->GetLeaderboard(true, false);
  World->Run(3);
  JoinRaceAndWin<LevelRaceEventManager>(15);
  Signals::Get<RequestShowLevelRaceEventPopup>().Dispatch(false);
  ASSERT_TRUE(WaitFor("LevelRaceEvent_Popup"));
  // This query goes to the server past the race manager, so the server has paid while the manager
  // knows nothing of it. The later tap must still lead to a grant.
  MarketingSDK::BackendServiceManager().SendQuery("mutation { levelRaceAction(action: \"getReward\") }", {}, 8, {});
  World->Run(1);
  Collect("LevelRaceEvent_Popup");
  CollectPopups(10);
  EXPECT_FALSE(Granted("levelrace_event").empty());
}

TEST_F(EveryClaimTest, StreakVoyage) {
  ExpectOneGrantOfRace<WinstreakEventManager, RequestShowWinstreakEventPopup>(
      "winStreakAction/getReward", "winstreak_event", 8, 4, "WinstreakEvent_Popup");
}

TEST_F(EveryClaimTest, BadgeRace) {
  ExpectOneGrantWhateverHappens({"badgeRaceAction/getReward", "badge_event", 4,
                                 [this] {
                                   BadgeRaceEventManager::Instance()->OperateBeforeMenuRewardsShowing();
                                   World->Run(3);
                                   Win(40);
                                   // The server ends the race ahead of its time, and the fetch
                                   // after it tells the game so. In the opposite order the game
                                   // would still hold a running race.
                                   Do("debug server end badge_race");
                                   Signals::Get<RequestFetchBadgeRaceEventLeaderboard>().Dispatch();
                                   World->Run(3);
                                 },
                                 [this] {
                                   Signals::Get<RequestShowBadgeRaceEventPopup>().Dispatch();
                                   Collect("BadgeRaceEventPopup");
                                 }});
}

TEST_F(EveryClaimTest, TeamBattle) {
  ExpectOneGrantWhateverHappens({"teamBattleGetReward", "team_battle", 11,
                                 [this] {
                                   ASSERT_TRUE(JoinTeam());
                                   // The player must be in a team before the maps are added, and
                                   // the fetch comes after the end so that the game holds the
                                   // final result when it claims.
                                   Do("debug battle-maps 500");
                                   World->Run(3);
                                   Do("debug server end team_battle");
                                   TeamBattleEventManager::Instance()->GetDataFromBackend(true, {});
                                   World->Run(3);
                                 },
                                 [] { TeamBattleEventManager::Instance()->ClaimRewards({}); }});
}

TEST_F(EveryClaimTest, TeamProgressiveEvent) {
  ExpectOneGrantWhateverHappens({"teamProgressiveEventGetReward", "team_progressive", 9,
                                 [this] {
                                   ASSERT_TRUE(JoinTeam());
                                   Win(90);
                                   // Points are added while the event still runs on the server.
                                   // Only the last fetch brings both the points and the end to the
                                   // game.
                                   Do("debug server team-points team_progressive 300");
                                   Do("debug server end team_progressive");
                                   World->Run(70);
                                   TeamProgressiveEventManager::Instance()->GetDataFromBackend(true, {});
                                   World->Run(3);
                                 },
                                 [] { TeamProgressiveEventManager::Instance()->ClaimIndividualReward({}); }});
}

TEST_F(EveryClaimTest, EndlessLeague) {
  LocalRemoteConfigPlatform::Overrides.erase("LevelOrder");  // the league follows 650 levels
  ExpectOneGrantWhateverHappens({"endlessLeagueAction/getReward", "endless_league", 0,
                                 [this] {
                                   // The loop sends "debug level 651" and "debug server level
                                   // 651", so that game and server agree that the 650 levels are
                                   // done.
                                   for (const char* side : {"", "server "}) Do(Format("debug {}level 651", side));
                                   World->Run(10);
                                   EndlessLeagueManager::FetchLeaderboardData(8);
                                   World->Run(10);
                                   for (int level = 0; level < 400; ++level) EndlessLeagueManager::SendScore();
                                   World->Run(10);
                                   Do("debug server end endless_league");
                                   EndlessLeagueManager::FetchLeaderboardData(8);
                                   World->Run(5);
                                   // This checks the preparation itself: without a finished league
                                   // there would be nothing to claim, and the later failure would
                                   // be harder to explain.
                                   EXPECT_TRUE(EndlessLeagueManager::IsLeagueFinishedAndRewarded());
                                 },
                                 [this] {
                                   Signals::Get<RequestShowEndlessLeagueLeaderboardPopup>().Dispatch();
                                   Collect("EndlessLeagueLeaderboardPopup");
                                 }});
}

TEST_F(EveryClaimTest, WeeklyRanks) {
  ExpectOneGrantWhateverHappens({"leaderboardAction/weeklyGetReward", "leaderboard", 1,
                                 [this] {
                                   WeeklyBoard().GetData(true, false);
                                   World->Run(3);
                                   // The result of an earlier week can cover the board and has to
                                   // be dismissed before the new week counts.
                                   if (WeeklyBoard().IsClaimOrContinueButtonActive()) {  // of a week without levels
                                     WeeklyBoard().continueButton->Click();
                                     World->Run(3);
                                   }
                                   for (int level = 0; level < 80; ++level) GlobalSaveData::IncrementLevel();
                                   World->Run(3);
                                   // Seven days are 604800 seconds, so the week in which the 80
                                   // levels were played is over and the next fetch brings its
                                   // result.
                                   Engine::SkipSteppedClock(7 * 86400);
                                   WeeklyBoard().GetData(true, false);
                                   World->Run(3);
                                 },
                                 [] { WeeklyBoard().claimButton->Click(); }});
}

TEST_F(EveryClaimTest, TeamGift) {
  ExpectOneGrantWhateverHappens({"journeyPassAction/getteamgift", "team", 0, [this] { OpenTeamPage("testGiveToTeam"); },
                                 [this] { Do("tap Gift/receiver/collect/button"); }});
}

// The player is the one who helps here, so the reward is that for giving a life, not the life
// itself.
TEST_F(EveryClaimTest, GivenLife) {
  ExpectOneGrantWhateverHappens({"teamAction/healthSendV2", "team", 0, [this] { OpenTeamPage("testAskForLives"); },
                                 [this] { Do("tap LivesRequest/help/button"); }});
}

// The races that a player has joined count as such, once, and their levels count.
class EveryJoinTest : public EveryClaimTest {
 protected:
  // Join is called twice in each row, so it must be harmless for a player who is already in the
  // race.
  struct Race {
    const char* Operation;
    int Day;
    std::function<void()> Join;
    std::function<int()> Joins, Score;  // how often the player has joined since the first start; -1: not in a race
  };

  // A join is disturbed like a claim above, then tried again. Both attempts together must count as
  // one, and the race must go on counting levels after a restart.
  void ExpectOneJoinWhateverHappens(const Race& race) {
    ASSERT_TRUE(StartAt(Day(race.Day) - std::chrono::hours(12)));
    Do("debug level 60");
    SaveManager::SaveAll();
    const struct {
      const char *Name, *Fault;
      bool IsReloaded = false;
      std::optional<std::chrono::hours> Closed = {};
    } cases[] = {
        {"nothing happens", "late 0"},
        {"the answer is lost", "lost"},
        {"an error", "503"},
        {"the scene is reloaded", "late 3", true},
        {"the game is killed", "lost", false, std::chrono::hours(0)},
        {"two weeks away", "lost", false, std::chrono::hours(14 * 24)},
    };
    DateTime begin = Day(race.Day);
    for (const auto& row : cases) {
      SCOPED_TRACE(row.Name);
      while (begin < Time::Utc()) begin += std::chrono::days(14);
      ASSERT_TRUE(StartAt(begin));
      // The count grows from row to row, so each row compares with its own start: the third begins
      // with 2 and expects 3.
      const int before = race.Joins();
      Do(Format("debug server answer {} {}", race.Operation, row.Fault));
      race.Join();
      World->Run(0.5);
      if (row.IsReloaded) Engine::Loop::Of<SceneReload>().Begin();
      if (row.Closed) ASSERT_TRUE(StartAt(Time::Utc() + *row.Closed));
      CollectPopups(15);
      race.Join();  // does nothing for a player who has joined
      CollectPopups(15);
      EXPECT_EQ(race.Joins(), before + 1);
      const int score = race.Score();
      ASSERT_GE(score, 0);
      // The part before the slash is kept, so "levelRaceAction/join" gives
      // "levelRaceAction/leaderboard". An Operation without a slash would not work here. The
      // restart then makes the game fetch the board anew and run into the fault.
      Do(Format("debug server answer {}/leaderboard 503", std::string(race.Operation, strchr(race.Operation, '/'))));
      ASSERT_TRUE(StartAt(Time::Utc() + std::chrono::minutes(1)));
      Win(1);
      World->Run(10);
      EXPECT_GT(race.Score(), score) << "the first win counts, though the first fetch has failed";
      TakeErrors();
    }
  }
};

template <class Manager>
int ScoreIn() {
  int index = 0;
  // GetMyUser sets the index, and a negative one means that the player is not on the board. The
  // score is then replaced by -1, to keep it apart from a real score of 0.
  const int score = Manager::Instance()->GetMyUser(index).score;
  return index < 0 ? -1 : score;
}

TEST_F(EveryJoinTest, LevelRace) {
  ExpectOneJoinWhateverHappens({"levelRaceAction/join", 1, [] { LevelRaceEventManager::Instance()->TryJoin(); },
                                [] { return LevelRaceSaveData::JoinedEventCount; }, &ScoreIn<LevelRaceEventManager>});
}

TEST_F(EveryJoinTest, StreakVoyage) {
  ExpectOneJoinWhateverHappens({"winStreakAction/join", 8, [] { WinstreakEventManager::Instance()->TryJoin(); },
                                [] { return StreakVoyageSaveData::JoinedEventCount; },
                                &ScoreIn<WinstreakEventManager>});
}

TEST_F(EveryJoinTest, BadgeRace) {
  ExpectOneJoinWhateverHappens(
      {"badgeRaceAction/join", 4, [this] { EXPECT_TRUE(WinLevel()); },  // it brings the player into the race
       [this] { return static_cast<int>(Granted("badge_event")["unlimited_health"]) / 30; },
       [] {
         for (const BadgeRaceEventUser& user : BadgeRaceEventManager::Instance()->BadgeRaceEventInformation().Users())
           if (user.userID == UserUtils::UserId()) return user.badge;
         return -1;
       }});
}

}  // namespace
