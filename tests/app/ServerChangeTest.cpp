// The game of a player who also changes the server: what he owns comes along, and each server keeps its own contests.
#include "engine/device/ProductStore.h"
#include "engine/frame/SteppedClock.h"
#include "events/races/LevelRaceEventManager.h"
#include "events/team_battle/TeamBattleEventManager.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "player/GlobalSaveData.h"
#include "player/PlayerUtils.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/leaderboards/LeaderboardManager.h"
#include "social/leaderboards/ui/WeeklyLeaderboardContainer.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "support/DevicesTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

// Each start names a server and a device, and one device name stands for the same device
// throughout a test, so a later start finds what that device had stored before. Cases in a loop
// therefore use a device name of their own wherever they must not inherit the game of the case
// before.
class ServerChangeTest : public DevicesTest {
 protected:
  // The time is noon, UTC, so Day(1) is Tuesday, 3 March, and Day(11) is Friday, 13 March, each
  // twelve hours away from a change of date.
  static DateTime Day(int day) {  // counted from Monday, 2 March 2026
    return std::chrono::sys_days(std::chrono::year(2026) / 3 / 2) + std::chrono::days(day) + std::chrono::hours(12);
  }

  // When the start fails, it returns false before the level is set, so a caller has to assert the
  // result. The closing Exchange belongs to the set-up: what a test reads next already includes
  // the new level.
  bool StartAtLevel(int level, const std::string& server, const std::string& device) {
    if (!StartOn(server, device)) return false;
    Do(Format("debug level {}", level));
    Exchange();
    return true;
  }
  // The shop needs a moment after its tab is tapped before the offer can be tapped. The product
  // store answers only after that, since there is no purchase to confirm earlier.
  void BuyGold() {
    Do("tap tab0");
    World->Run(1);
    Do("tap coin_offer_1/buy");
    Engine::ProductStore::Current().Answer(true);
    Exchange();
  }
  // No board is played: the signal of a won level is sent once for each level, and the world then
  // runs once for the whole batch. The level thus rises by the count, as from 71 to 91 for 20.
  void WinLevels(int count) {
    for (; count > 0; --count) Signals::Get<LevelFinished>().Dispatch(true);
    World->Run(5);
  }

  // The player in this week's ranks, as everybody on the present server sees him.
  LeaderboardFriend Ranked() {
    // Empty means that no answer has come yet. An answer without the player's row stores a blank
    // entry instead, which ends the wait at once and then fails the check of the user id.
    std::optional<LeaderboardFriend> own;
    const auto find = [&](bool, const LeaderboardWeeklyData& week) {
      const auto row = std::ranges::find(week.friendList, UserUtils::UserId(), &LeaderboardFriend::userID);
      own = row == week.friendList.end() ? LeaderboardFriend() : *row;
    };
    LeaderboardManager::Instance()->GetLeaderboardWeeklyData(LeaderboardWeeklyType::Current, {this, find});
    World->RunUntil([&] { return own.has_value(); }, 20);
    // After a timeout there is no value, so the blank entry stands in for it, and the test fails
    // here without reading an empty optional.
    EXPECT_EQ(own.value_or(LeaderboardFriend()).userID, UserUtils::UserId());
    return own.value_or(LeaderboardFriend());
  }
};

// Each case visits a first server, plays without one, and then starts on a last server, which may
// be the same or another. In the case "first" the game has never met a server before the last
// step.
TEST_F(ServerChangeTest, WhatWasWonAndBoughtWithoutAServerIsThereOnTheNextOne) {
  const struct {
    const char *Name, *Before, *After;
  } cases[] = {{"home", Home, Home}, {"shared", Address, Address}, {"other", Home, Address}, {"first", NoServer, Home}};
  for (const auto& row : cases) {
    SCOPED_TRACE(row.Name);
    ASSERT_TRUE(StartOn(row.Before, row.Name));
    ASSERT_TRUE(StartOn(NoServer, row.Name));
    WinLevels(2);
    Earn(439);
    // Read after the earnings, so that the comparison below shows the purchase alone.
    const int gold = GlobalSaveData::PlayerGold();
    BuyGold();
    EXPECT_GT(GlobalSaveData::PlayerGold(), gold);
    const BackendServiceManager::UserData owned = Owned();
    // The second start repeats the meeting with the same server. It would show winnings that are
    // sent or added twice, which a single start could hide.
    for (int start = 0; start < 2; ++start) {
      ASSERT_TRUE(StartOn(row.After, row.Name));
      EXPECT_EQ(Owned(), owned);
      EXPECT_EQ(Owned(), OnServer());
    }
  }
}

// Two games are followed here: the one of level 20 that the code leads to, and the second device's
// own one of level 71. Taking up the first must replace the second everywhere, and the log-out
// must bring the second back everywhere, unchanged.
TEST_F(ServerChangeTest, AGameThatWasTakenUpWithACodeIsPlayedOnEveryServerUntilTheLogOut) {
  ASSERT_TRUE(StartAtLevel(20, FriendsAddress, "first"));
  const std::string code = LogInForCode();
  ASSERT_TRUE(StartAtLevel(71, Home, "second"));
  Earn(8000);
  Exchange();
  const BackendServiceManager::UserData own = Owned();

  ASSERT_TRUE(StartOn(FriendsAddress, "second"));
  EXPECT_EQ(Owned(), own);
  LogIn(code);
  AnswerQuestion({20, 71}, "yes");
  Exchange();
  ASSERT_EQ(GlobalSaveData::Level(), 20);
  // The round begins and ends on the server that gave the code, so the levels won elsewhere and
  // without a server have to arrive there too. Each start is compared with the state in which the
  // previous server was left.
  for (const char* server : {FriendsAddress, Home, NoServer, Address, FriendsAddress}) {
    SCOPED_TRACE(server);
    const BackendServiceManager::UserData before = Owned();
    ASSERT_TRUE(StartOn(server, "second"));
    EXPECT_EQ(Owned(), before);
    WinLevels(1);
    Spend(50);
    Exchange();
  }
  const BackendServiceManager::UserData other = Owned();
  // The game began at 20, and one level was won at each of the five stops.
  EXPECT_EQ(GlobalSaveData::Level(), 25);
  EXPECT_EQ(Owned(), OnServer());

  // The log-out happens on a server other than the one where the code was entered, so it has to
  // count for the others as well.
  ASSERT_TRUE(StartOn(Home, "second"));
  LogOut();
  AnswerQuestion({71}, "yes");
  Exchange();
  for (const char* server : {Home, FriendsAddress, Address}) {
    SCOPED_TRACE(server);
    ASSERT_TRUE(StartOn(server, "second"));
    EXPECT_EQ(Owned(), own);
    EXPECT_EQ(Owned(), OnServer());
  }
  // The first device has not taken part in the tour, yet it must find all five levels and the
  // spent gold.
  ASSERT_TRUE(StartOn(FriendsAddress, "first"));
  EXPECT_EQ(Owned(), other);
}

// The log-in is cut off after the device has switched to the other game but before the exchange is
// complete. Until a log-in is completed, the device's own game must still be there, both on
// another start server and on the one where the switch began.
TEST_F(ServerChangeTest, AKilledSwitchLeavesTheOldGameToOtherServers) {
  ASSERT_TRUE(StartAtLevel(20, Address, "first"));
  Earn(500);
  const std::string code = LogInForCode();
  // Nobody plays on the first device after this, so the same state can be expected in all cases.
  const BackendServiceManager::UserData other = Owned();
  const struct {
    const char *Device, *Server;
    int Level;
  } cases[] = {{"new game", Home, 1}, {"home", Home, 71}, {"no server", NoServer, 71}};
  for (const auto& row : cases) {
    SCOPED_TRACE(row.Device);
    ASSERT_TRUE(StartAtLevel(row.Level, Address, row.Device));
    const BackendServiceManager::UserData own = Owned();
    const std::string game = SaveManager::Player();
    LogIn(code);
    // A game that is still at level 1 is replaced without a question, so only the cases of level
    // 71 have one to answer.
    if (row.Level > 1) AnswerQuestion({20, row.Level}, "yes", 0);
    // The wait ends as soon as the save belongs to another player. An Exchange here would complete
    // the switch, and the next start would no longer interrupt anything.
    ASSERT_TRUE(World->RunUntil([&game] { return SaveManager::Player() != game; }, 10));
    for (const char* server : {row.Server, Address}) {
      ASSERT_TRUE(StartOn(server, row.Device));
      EXPECT_EQ(Owned(), own) << server;
    }
    // The same code must still work after the interrupted attempt; this time the exchange is
    // allowed to finish.
    LogIn(code);
    if (row.Level > 1) AnswerQuestion({20, row.Level}, "yes");
    Exchange();
    EXPECT_EQ(Owned(), other);
  }
}

// The second device has a code of its own, takes up the other game, and leaves it again while no
// server can be asked. The question then offers level 71, the game it had before.
TEST_F(ServerChangeTest, ALogOutWithoutAServerTakesNothingFromTheOthers) {
  ASSERT_TRUE(StartAtLevel(20, Address, "first"));
  const std::string other = LogInForCode();
  ASSERT_TRUE(StartAtLevel(71, Address, "second"));
  const std::string own = LogInForCode();
  LogOut();
  LogIn(other);
  AnswerQuestion({20, 71}, "yes");
  Exchange();
  ASSERT_TRUE(StartOn(NoServer, "second"));
  LogOut();
  AnswerQuestion({71}, "yes");
  Exchange();
  ASSERT_TRUE(Start("second"));
  EXPECT_EQ(GlobalSaveData::Level(), 71);
  // The level alone could belong to a copy. The same code shows that the device is back with its
  // former account.
  EXPECT_EQ(LogInForCode(), own);
}

// The phone alternates between its home server and the one it shares with the tablet. Progress of
// either device has to reach the other, even when the phone makes it at home.
TEST_F(ServerChangeTest, ASharedGameIsTheSameThoughOneDeviceIsAlsoUsedAtHome) {
  ASSERT_TRUE(StartAtLevel(71, Home, "phone"));
  Earn(2200);
  Exchange();
  ASSERT_TRUE(Start("phone"));
  const std::string code = LogInForCode();
  ASSERT_TRUE(Start("tablet"));
  LogIn(code);
  Exchange();
  ASSERT_TRUE(StartOn(Home, "phone"));

  ASSERT_TRUE(Start("tablet"));
  // This is the 2200 earned at home on top of the 1000 that the game had before.
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 3200);
  WinLevels(20);
  Earn(5800);
  Exchange();
  BackendServiceManager::UserData owned = Owned();
  // Home comes last, so the level and the gold that follow are won there, away from the server
  // that the tablet uses.
  for (const char* server : {Address, Home}) {
    ASSERT_TRUE(StartOn(server, "phone"));
    EXPECT_EQ(Owned(), owned) << server;
    EXPECT_EQ(Owned(), OnServer());
  }
  WinLevels(1);
  Earn(100);
  Exchange();
  // The snapshot is renewed because the phone has just changed the game. Its level is 71 + 20 + 1
  // = 92.
  owned = Owned();
  EXPECT_EQ(GlobalSaveData::Level(), 92);
  for (const char* device : {"phone", "tablet"}) {
    ASSERT_TRUE(Start(device));
    EXPECT_EQ(Owned(), owned) << device;
    EXPECT_EQ(Owned(), OnServer());
  }
}

// Each server counts it for the device from which it has heard of it first.
// Each server has a code of its own, and the game that it leads to is the one that both devices play already.
TEST_F(ServerChangeTest, TwoDevicesCanShareTheirGameOnSeveralServers) {
  std::map<std::string, std::string> players, codes;
  for (const char* server : {Address, FriendsAddress}) {
    ASSERT_TRUE(StartAtLevel(71, server, "first"));
    // The log-in is made on the first server only. The server names are compared as strings, since
    // comparing two pointers would not compare their text.
    if (server == std::string(Address)) codes[server] = LogInForCode();
    World->Run(20);  // the log-in is linked on the other server by itself
    codes[server] = DeviceCode();
    players[server] = UserUtils::UserId();
  }
  EXPECT_NE(codes[Address], codes[FriendsAddress]);
  for (const char* server : {Address, FriendsAddress}) {
    ASSERT_TRUE(StartOn(server, "second"));
    // On the second server the device arrives as a player other than the first device's, although
    // it plays the same game. It logs out before it enters that server's code, and both games in
    // the question are at level 71.
    if (server == std::string(FriendsAddress)) {
      EXPECT_NE(UserUtils::UserId(), players[server]);
      LogOut();
    }
    LogIn(codes[server]);
    if (server == std::string(FriendsAddress)) AnswerQuestion({71, 71}, "yes");
    Exchange();
  }
  // Returning to the first server at the end shows that the log-in on the second has not replaced
  // the player there.
  for (const char* server : {Address, FriendsAddress, Address}) {
    ASSERT_TRUE(StartOn(server, "second"));
    EXPECT_EQ(UserUtils::UserId(), players[server]);
    EXPECT_EQ(GlobalSaveData::Level(), 71);
    EXPECT_EQ(Owned(), OnServer());
  }
  EXPECT_EQ(MarketingSDK::BackendServiceManager().LevelOfLeftGame(), 0) << "it is one game";
}

// Both devices claim a gift under the same key while they are on different servers, so neither
// server has seen the other's claim at that moment. Only when the devices change places do the two
// payments meet.
TEST_F(ServerChangeTest, AGiftThatTwoDevicesTakeOnDifferentServersIsPaidOnce) {
  ASSERT_TRUE(Start("phone"));
  const std::string code = LogInForCode();
  ASSERT_TRUE(Start("tablet"));
  LogIn(code);
  Exchange();
  for (const auto& [server, device] : {std::pair(Home, "phone"), {Address, "tablet"}}) {
    ASSERT_TRUE(StartOn(server, device));
    GlobalSaveData::IncreaseGold(
        500, DiffInfo{DiffReason::badge_event, DiffReasonAction::badge_event_earn}.Once("gift"), true);
    Exchange();
  }
  // One gift of 500 on top of 1000 makes 1500; a second payment would make 2000. Visits 0 and 1
  // add one coin at each of four stops, so 1508 is expected at the end.
  int gold = 1500;
  for (int visit = 0; visit < 4; ++visit)
    for (const char* device : {"phone", "tablet"})
      for (const char* server : {Address, Home}) {
        ASSERT_TRUE(StartOn(server, device));
        if (visit < 2) Earn(1), ++gold;
        Exchange();
        // Visit 2 earns nothing and checks nothing. It gives each device another round on both
        // servers to fetch the last coins before visit 3 compares.
        if (visit < 3) continue;
        EXPECT_EQ(GlobalSaveData::PlayerGold(), gold) << device << " on " << server;
        EXPECT_EQ(Owned(), OnServer());
      }
}

// Seventy-one levels reached at home must not count as won this week on a server that sees the
// player for the first time. The score starts at 0 and rises only by the two levels won there.
TEST_F(ServerChangeTest, TheWeekOnAServerBeginsWithTheLevelOfTheFirstVisit) {
  ASSERT_TRUE(StartAtLevel(71, Home, "first"));
  ASSERT_TRUE(Start("first"));
  EXPECT_EQ(Ranked().score, 0);
  WinLevels(2);
  EXPECT_EQ(Ranked().score, 2);
}

TEST_F(ServerChangeTest, APremiumIsThatOfTheSeasonInWhichItWasBought) {
  constexpr DateTime january = std::chrono::sys_days(std::chrono::year(2027) / 1 / 1);
  for (const bool isSameSeason : {true, false}) {
    SCOPED_TRACE(isSameSeason);
    const std::string device = isSameSeason ? "first" : "second";
    // The season's data arrives some time after a start. HasPremium is asked only after this wait,
    // so that a false result means no premium and not missing data.
    const auto waitForSeason = [this] {
      return World->RunUntil([] { return JourneyPassEventSaveData::JourneyPassEventData.has_value(); }, 60);
    };
    // The purchase falls on 23 December. The later visit is on 27 December in one case and on 6
    // January in the other, with the change of season between them.
    Time::UseSteppedClock(january - std::chrono::days(9));
    ASSERT_TRUE(StartAtLevel(71, Address, device));
    // The other server already knows the player but has not seen the purchase, which is made at
    // home.
    ASSERT_TRUE(StartOn(Home, device));
    ASSERT_TRUE(waitForSeason());
    Signals::Get<RequestedJourneyPassEventPremiumPurchaseStartOperation>().Dispatch({});
    World->Run(1);
    Engine::ProductStore::Current().Answer(true);
    Exchange();
    ASSERT_TRUE(JourneyPassEventManager::HasPremium());

    Time::UseSteppedClock(january + std::chrono::days(isSameSeason ? -5 : 5));
    for (int start = 0; start < 2; ++start) {
      ASSERT_TRUE(Start(device));
      // Rewards left from a finished season are collected before the wait for the present one,
      // which must then begin without a premium.
      if (JourneyPassEventSaveData::PreviousJourneyPassEventData)
        JourneyPassEventManager::Instance()->CollectPreviousUnClaimRewards();
      ASSERT_TRUE(waitForSeason());
      EXPECT_EQ(JourneyPassEventManager::HasPremium(), isSameSeason);
    }
  }
}

// The name is read from the weekly ranks, as other players see it, and not from the device's own
// save. Eve is chosen on the second server, so the first still has Ann to replace, while Home has
// not been visited at all.
TEST_F(ServerChangeTest, ANewNameIsSoonKnownOnEveryServer) {
  const auto rename = [this](const std::string& name) {
    Game::Common::Utils::SetUsername(name, false);
    Exchange();
  };
  ASSERT_TRUE(StartAtLevel(71, Address, "first"));
  rename("Ann");
  ASSERT_TRUE(StartOn(FriendsAddress, "first"));
  EXPECT_EQ(Ranked().username, "Ann");
  rename("Eve");
  for (const char* server : {Address, Home, FriendsAddress}) {
    ASSERT_TRUE(StartOn(server, "first"));
    EXPECT_EQ(Ranked().username, "Eve") << server;
  }
}

// The contests of a server go on while the player is elsewhere, where the same events run.
class ContestElsewhereTest : public ServerChangeTest {
 protected:
  // The board is looked up in the present frame at each call, so the cases can be set up before a
  // game is running. Without a board, at(0) throws.
  static WeeklyLeaderboardContainer& WeeklyBoard() {
    return *UIFrameHelper::UIFrame->GetObject().GetAllInChildren<WeeklyLeaderboardContainer>(true).at(0);
  }
  void Collect(const std::string& popup) {
    ASSERT_TRUE(WaitFor(popup));
    Do("tap " + popup + "/collect");
  }
};

// Each contest is joined and won on one server, ends while the player is at home, and is claimed
// after the return. The cases differ only in how they win, look and claim; the common steps are in
// the loop below.
TEST_F(ContestElsewhereTest, ItsPrizeWaitsThoughItEndsWhileThePlayerIsAtHome) {
  using LevelRace = LevelRaceEventManager;
  using TeamBattle = TeamBattleEventManager;
  const struct {
    const char* Name;
    int Day, Level, Prize;
    std::function<void()> Win, Look, Claim;
  } cases[] = {
      {"week", 1, 60, 1000, [this] { WinLevels(100); }, [] { WeeklyBoard().GetData(true, false); },
       [] { WeeklyBoard().claimButton->Click(); }},
      {"league", 1, 651, 3000, [this] { WinLevels(400); }, [] { EndlessLeagueManager::FetchLeaderboardData(8); },
       [this] {
         Signals::Get<RequestShowEndlessLeagueLeaderboardPopup>().Dispatch();
         Collect("EndlessLeagueLeaderboardPopup");
       }},
      {"race", 1, 60, 1000,
       [this] {
         LevelRace::Instance()->TryJoin();
         World->Run(3);
         WinLevels(15);
       },
       [] { LevelRace::Instance()->GetLeaderboard(true, false); },
       [this] {
         Signals::Get<RequestShowLevelRaceEventPopup>().Dispatch(false);
         Collect("LevelRaceEvent_Popup");
       }},
      {"battle", 11, 60, 1000,
       [this] {
         ASSERT_TRUE(JoinTeam());
         Do("debug battle-maps 500");
         World->Run(3);
       },
       [] { TeamBattle::Instance()->GetDataFromBackend(true, {}); }, [] { TeamBattle::Instance()->ClaimRewards({}); }},
  };
  for (const auto& row : cases) {
    SCOPED_TRACE(row.Name);
    const auto look = [&] {
      row.Look();
      World->Run(5);
    };
    Time::UseSteppedClock(Day(row.Day));
    ASSERT_TRUE(StartAtLevel(row.Level, Address, row.Name));
    look();
    row.Win();
    Exchange();
    // Seven days lead from Tuesday to the next Tuesday, or from Friday to the next Friday, so the
    // contest is over by then.
    Time::UseSteppedClock(Day(row.Day + 7));
    ASSERT_TRUE(StartOn(Home, row.Name));
    // The same kind of contest is fetched at home and saved, which gives its data every chance to
    // replace what is kept for the other server.
    look();
    SaveManager::SaveAll();
    ASSERT_TRUE(Start(row.Name));
    look();
    // Read after the fetch and just before the claim, so the difference is the prize alone.
    const int gold = GlobalSaveData::PlayerGold();
    row.Claim();
    EXPECT_TRUE(CollectRewardPopup());
    Exchange();
    EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + row.Prize);
    EXPECT_EQ(Owned(), OnServer());
  }
}

// Two points are earned with a connection and seven without one. The seven exist only on the
// device while it visits other places, where the same event is fetched and must not take them
// over.
TEST_F(ContestElsewhereTest, UnsentPointsWaitUntilThePlayerIsBack) {
  using TeamBattle = TeamBattleEventManager;
  Time::UseSteppedClock(Day(11));
  ASSERT_TRUE(StartAtLevel(60, Address, "first"));
  ASSERT_TRUE(JoinTeam());
  const auto fetch = [this] {
    TeamBattle::Instance()->GetDataFromBackend(true, {});
    World->Run(5);
    return TeamBattle::Instance()->IndividualProgress();
  };
  fetch();
  TeamBattle::Instance()->EarnMaps(2);
  World->Run(3);
  EXPECT_EQ(fetch(), 2);
  SetOnline(Address, false);
  TeamBattle::Instance()->EarnMaps(7);
  World->Run(1);
  // Saved by hand, because the next start reads the points from the save.
  SaveManager::SaveAll();
  for (const char* server : {Home, FriendsAddress, NoServer}) {
    ASSERT_TRUE(StartOn(server, "first"));
    fetch();
  }
  ASSERT_TRUE(Start("first"));
  // The sum is 2 + 7. Lost points would leave 2, and points sent twice would give 16.
  EXPECT_EQ(fetch(), 9);
}

}  // namespace
