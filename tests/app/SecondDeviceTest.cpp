/*
 * Plays one player's game on several devices, and checks that progress, gold, gifts and names come
 * together without loss or double payment. Each device has its own data folder under a common
 * root, beside that of the server, and one world runs at a time: Start ends the present device and
 * brings up the named one, with or without a network. A test typically changes something, lets
 * game and server talk with Exchange, and goes to the other device. Most tests end by comparing
 * Owned with OnServer, the balances here and there. Some also move, copy or replace folders, or
 * end the game in the middle of a step.
 */
#include "engine/device/Alert.h"
#include "engine/draw/Screen.h"
#include "engine/frame/SteppedClock.h"
#include "events/progressive/PlayerEventProgression.h"
#include "events/progressive/PlayerEventSaveData.h"
#include "events/races/LevelRaceEventManager.h"
#include "events/rush/RushEventSaveData.h"
#include "events/seven_streak/SevenStreakEventManager.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "meta/scenes/MetaSceneSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/EconomySync.h"
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/util/UserUtils.h"
#include "server/core/Backend.h"
#include "server/players/Player.h"
#include "social/network/FacebookConnectionManager.h"
#include "social/network/LocalSocialNetwork.h"
#include "social/teams/TeamManager.h"
#include "store/retention/DailyRewardManager.h"
#include "store/retention/MilestoneRewardsManager.h"
#include "store/retention/WelcomeBackGiftManager.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "support/DevicesTest.h"

namespace {

class SecondDeviceTest : public DevicesTest {
 protected:
  // Returns the code of a first device, on which a player has reached level 3.
  std::string StartFirstDevice() {
    // A fatal assertion cannot stand in a function that returns a value, so a failed start gives
    // an empty code instead.
    if (!Start("first")) return {};
    GlobalSaveData::SetLevelForDebug(3);
    return LogInForCode();
  }
  static void DisturbServer(const std::string& fault) {
    // The fault is a call's name and what happens to it, such as "syncEvents 503". The host at
    // this address must be a Server::Host, as the cast gives null for another kind.
    std::dynamic_pointer_cast<Server::Host>(Engine::Http::Current().HostOf(Address))->RunCommand("answer " + fault);
  }

  // Puts the server's data aside under a name, and starts it with other data or, without a name, with none.
  void UseServerFolder(const char* present, const std::string& next) {
    // The world ends first, so that it does not use the folder while it is moved. The present data
    // must leave the name "server" before the next data can take it.
    World.reset();
    std::filesystem::rename(_root / "server", _root / present);
    if (!next.empty()) std::filesystem::rename(_root / next, _root / "server");
  }

  // Takes every gift that the player can have once.
  void TakeGifts() {
    GlobalSaveData::SetLevelForDebug(60);  // unlocks the super powers
    Signals::Get<DailyRewardIsTakenSignal>().Dispatch();
    MilestoneRewardsManager::Instance()->ShowMilestoneRewards();
    WelcomeBackGiftManager::Instance()->tempAwayDayOverrideValue = 30;
    WelcomeBackGiftManager::Instance()->ShowWelcomeBackGifts();
    SevenStreakEventManager::Instance()->JoinEvent();
    // Seven finished levels go through the whole streak, so that its gifts are all taken.
    for (int level = 0; level < 7; ++level) SevenStreakEventManager::Instance()->DoActionForLevelCompleted();
    for (const int items : {0, 300}) {  // the first level joins the hunt
      PlayerEventProgression::VirtualProgress = items;
      PlayerEventProgression::OnLevelFinished(true, "1", 60);
    }
    Signals::Get<RushEventJoinRequested>().Dispatch();
    World->Run(1);
  }
  // What this device has gained and not reported yet: claims and balances.
  static std::set<std::string> UnreportedGains() {
    // Amounts are left out: a gain is the name of its claim and the key of the balance. Spending
    // and the level itself are no gains and are skipped.
    std::set<std::string> gains;
    for (const EconomyEvent& event : EconomySave::Present().unsent)
      if (event.count > 0 && event.key != "levelv2") gains.insert(Format("{} {}", event.claim, event.key));
    return gains;
  }
  // Both devices take the gifts without a network, and then get it back one after the other.
  void ExpectEachGiftOnce(const char* reportsFirst, const char* reportsLater) {
    // A fixed time gives both devices the same day and the same running events, so that they can
    // take the same gifts.
    Time::UseSteppedClock(std::chrono::sys_days(std::chrono::year(2026) / 3 / 3) + std::chrono::hours(12));
    LinkBoth();
    std::map<std::string, BackendServiceManager::UserData> owned;
    std::map<std::string, std::set<std::string>> gains;
    for (const char* device : {"first", "second"}) {
      ASSERT_TRUE(Start(device, false));
      TakeGifts();
      owned[device] = Owned();
      gains[device] = UnreportedGains();
    }
    std::set<std::string> claims;
    // Just the part before the first slash or space is kept. A gain without a claim would begin
    // with the space and put an empty name into the set, which the check below refuses.
    for (const std::string& gain : gains["first"]) claims.insert(gain.substr(0, gain.find_first_of("/ ")));
    EXPECT_THAT(claims, testing::ElementsAre("daily_reward", "milestone", "progressive", "rush", "seven_streak",
                                             "unlock", "welcome_back"))
        << "every gain names its claim";
    // Both devices must give a gift the same claim, though they took it without knowing of each
    // other. Otherwise the second report would look like another gift.
    EXPECT_EQ(gains["first"], gains["second"]);
    // The device that reports first decides the balances. The later one must come down to them
    // rather than add its own, and the third visit shows that its report has changed nothing for
    // the first.
    for (const char* device : {reportsFirst, reportsLater, reportsFirst}) {
      SCOPED_TRACE(device);
      ASSERT_TRUE(Start(device));
      EXPECT_EQ(Owned(), owned[reportsFirst]);
      EXPECT_EQ(Owned(), OnServer());
    }
  }
};

TEST_F(SecondDeviceTest, LinkingAKnownAccountSwitchesToItsProgressAndKeepsTheOther) {
  ASSERT_TRUE(Start("first"));
  const std::string player = UserUtils::UserId();
  GlobalSaveData::SetLevelForDebug(40);
  Earn(500);
  // The first link meets an account that has no game yet, so the player keeps the id. On the
  // second device the same account already has a game, and linking leads to that one.
  ASSERT_TRUE(Link());
  EXPECT_EQ(UserUtils::UserId(), player);

  ASSERT_TRUE(Start("second"));
  const std::string other = UserUtils::UserId();
  ASSERT_NE(other, player);
  GlobalSaveData::SetLevelForDebug(3);
  Exchange();
  ASSERT_TRUE(Link());
  EXPECT_EQ(UserUtils::UserId(), player);
  EXPECT_EQ(GlobalSaveData::Level(), 40);
  // The 1500 are the initial 1000 and the 500 earned on the first device. The level goes from 3 to
  // 40 with the switch.
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1500);
  EXPECT_EQ(Owned(), OnServer());

  GlobalSaveData::SetLevelForDebug(41);  // reaches the other device with the saves
  World->Run(5);
  ASSERT_TRUE(Start("first"));
  EXPECT_EQ(GlobalSaveData::Level(), 41);

  ASSERT_TRUE(Start("second"));
  // This goes back to the game that the second device had before the link. Its level 3 must have
  // been kept apart from the level 41 of the linked one.
  Do("debug game");
  Exchange();
  EXPECT_EQ(UserUtils::UserId(), other);
  EXPECT_EQ(GlobalSaveData::Level(), 3);
  EXPECT_EQ(Owned(), OnServer());
}

// A code that was typed on the wrong device must not cost the player the game that is further along.
TEST_F(SecondDeviceTest, AnotherGameTakesThePlaceOfThisOneOnlyIfThePlayerAgrees) {
  // The order of the two declarations matters: the first one starts the device, and the second
  // reads the id of the player who is then present.
  const std::string code = StartFirstDevice(), player = UserUtils::UserId();
  ASSERT_TRUE(StartOn(FriendsAddress, "second"));  // so that the game has an account there, too
  ASSERT_TRUE(Start("second"));
  const std::string other = UserUtils::UserId();
  GlobalSaveData::SetLevelForDebug(40);
  Earn(500);
  Exchange();
  // The state to which each refused or failed switch must return: the same player and level, no
  // login left behind, and the balances that the server has for this game.
  const auto expectOldGame = [&] {
    EXPECT_EQ(UserUtils::UserId(), other);
    EXPECT_EQ(GlobalSaveData::Level(), 40);
    EXPECT_FALSE(MarketingSDK::Authentication().IsLoggedIn());
    EXPECT_EQ(Owned(), OnServer());
  };
  {
    SCOPED_TRACE("the player declines");
    LogIn(code);
    // The numbers are the levels of the two games between which the player chooses: 3 for the one
    // behind the code and 40 for the one on this device.
    AnswerQuestion({3, 40}, "no");
    EXPECT_FALSE(IsOpen("ConnectionStatusInformationPopup"));
    expectOldGame();
  }
  for (const char* server : {Address, FriendsAddress}) {
    SCOPED_TRACE("the game is killed while it asks");
    LogIn(code);
    ASSERT_TRUE(WaitFor("ConfirmationPopup"));
    // The next start may also meet another server. In both cases the unanswered question must
    // count as a no, and the game at the usual address must be the old one.
    ASSERT_TRUE(StartOn(server, "second"));
    EXPECT_FALSE(MarketingSDK::Authentication().IsLoggedIn()) << server;
    ASSERT_TRUE(Start("second"));
    expectOldGame();
  }
  for (const char* fault :
       {"leaderboardAction/friendFBConnect lost", "leaderboardAction/friendFBConnect 503", "syncEvents 503"}) {
    SCOPED_TRACE(fault);
    LogIn(code);
    ASSERT_TRUE(WaitFor("ConfirmationPopup"));
    // The fault is set while the question is open, so that it hits the switch itself and not the
    // login that leads to the question.
    DisturbServer(fault);
    AnswerQuestion({}, "yes");
    ASSERT_TRUE(World->RunUntil([] { return IsOpen("ConnectionStatusInformationPopup"); }, 30));
    expectOldGame();
    Do("key back");
    World->Run(1);
  }

  LogIn(code);
  AnswerQuestion({3, 40}, "yes");
  Exchange();
  EXPECT_EQ(UserUtils::UserId(), player);
  EXPECT_EQ(GlobalSaveData::Level(), 3);
  EXPECT_EQ(LocalSocialNetwork::Current().DeviceCode(), code);
  ASSERT_TRUE(Start("second", false));  // the way back is open after a kill, and without a network
  EXPECT_EQ(GlobalSaveData::Level(), 3);
  // Logging out asks whether to return to the game of level 40 that was put aside. The answer is
  // given without a network, so that game must come from the device itself.
  FacebookConnectionManager::Logout();
  AnswerQuestion({40}, "yes", 5);
  EXPECT_EQ(GlobalSaveData::Level(), 40);
  EXPECT_TRUE(IsOpen("MenuPanel"));
  ASSERT_TRUE(Start("second"));
  expectOldGame();
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1500);

  LogIn();  // as the same person, but with a game of his own
  ASSERT_TRUE(WaitFor("ConnectionStatusInformationPopup"));
  EXPECT_EQ(UserUtils::UserId(), other);
  Do("key back");
  FacebookConnectionManager::Logout();
  World->Run(1);
  EXPECT_FALSE(IsOpen("ConfirmationPopup")) << "the game of the other device is left for good";
}

TEST_F(SecondDeviceTest, AKillDuringTheSwitchLeavesOneGameOrTheOther) {
  const std::string code = StartFirstDevice(), player = UserUtils::UserId();
  ASSERT_TRUE(Start("second"));
  GlobalSaveData::SetLevelForDebug(40);
  Exchange();
  std::set<int> levels;
  // The number is how long the game runs on after the answer before the next start ends it. Zero
  // stops it at once, and three seconds leave time for the switch.
  for (const float seconds : {0.0f, 0.1f, 0.2f, 0.5f, 1.0f, 3.0f}) {
    SCOPED_TRACE(seconds);
    LogIn(code);
    AnswerQuestion({3, 40}, "yes", seconds);
    ASSERT_TRUE(Start("second"));
    const int level = GlobalSaveData::Level();
    levels.insert(level);
    // Either game is a valid result, but id and level must belong together: level 3 with the first
    // device's player or level 40 with the old one.
    EXPECT_EQ(level, UserUtils::UserId() == player ? 3 : 40);
    EXPECT_EQ(Owned(), OnServer());
    // The next round needs the old game again. If the switch has not taken place, it is still
    // there; otherwise a logout brings it back.
    if (level == 40) continue;
    FacebookConnectionManager::Logout();
    AnswerQuestion({40}, "yes");
    Exchange();
    EXPECT_EQ(GlobalSaveData::Level(), 40);
  }
  // Both results must have occurred. Without this check, delays that all fall before or all after
  // the switch would prove nothing about a kill.
  EXPECT_THAT(levels, testing::ElementsAre(3, 40));
}

TEST_F(SecondDeviceTest, SavesThatDoNotOpenDuringTheSwitchMixNoGames) {
  const std::string code = StartFirstDevice();
  // Read while the first device is still running, so these are the balances of the game that the
  // switch should lead to.
  const BackendServiceManager::UserData other = Owned();
  ASSERT_TRUE(Start("second"));
  GlobalSaveData::SetLevelForDebug(40);
  Earn(500);
  Exchange();
  const std::filesystem::path unreadable = Engine::DataRoot() / "players";
  // A folder with the name of a database file keeps the saves from being opened, until it is
  // removed below for the second try.
  create_directories(unreadable / "a.db");
  LogIn(code);
  AnswerQuestion({3, 40}, "yes", 10);
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("The saves cannot be opened")));
  remove_all(unreadable);
  Engine::Alert::Current().Choose(0);  // "Try again"
  Exchange();
  // The second round checks the same after a restart, so the result must also have been stored and
  // not just be in memory.
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(Owned(), other);
    EXPECT_EQ(Owned(), OnServer());
    ASSERT_TRUE(Start("second"));
  }
}

TEST_F(SecondDeviceTest, ADataFolderCanMoveBetweenTwoPlacesForEver) {
  ASSERT_TRUE(Start("first"));
  // It has moved twenty times before, and has had another device name after each move.
  for (int name = 0; name < 20; ++name) EconomySave::Present().counted.last[std::to_string(name)] = 1;
  std::size_t names = 0;
  for (int move = 0; move < 6; ++move) {
    Earn(10);
    Exchange();
    EXPECT_EQ(Owned(), OnServer());
    // By now the folder has carried both names and come back to the first one. From here on the
    // moves repeat, so the number of remembered names must not grow any more.
    if (move == 2) names = EconomySave::Present().counted.last.size();
    World.reset();
    // Even moves go from first to second and odd ones back, so the target name is free each time.
    const char *from = move % 2 ? "second" : "first", *to = move % 2 ? "first" : "second";
    std::filesystem::rename(_root / from, _root / to);
    ASSERT_TRUE(Start(to));
  }
  // Six rounds of 10 on top of the initial 1000. Counting a round again after a move, or losing
  // one, would change the sum.
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1060);
  EXPECT_EQ(EconomySave::Present().counted.last.size(), names);
}

TEST_F(SecondDeviceTest, ACopyOfTheDataFolderThatReplacesItKeepsWhatTheServerHasCounted) {
  // The world is closed while the folder is copied, and the target is emptied first, so that no
  // file of the replaced device stays among the copied ones.
  const auto copy = [this](const char* from, const char* to) {
    World.reset();
    std::filesystem::remove_all(_root / to);
    std::filesystem::copy(_root / from, _root / to, std::filesystem::copy_options::recursive);
  };
  const auto play = [this](const char* server, const char* device, int gold) {
    ASSERT_TRUE(StartOn(server, device));
    Earn(gold);
    Exchange();
  };
  play(Address, "first", 1);
  copy("first", "second");
  play(Address, "first", 100);
  play(FriendsAddress, "second", 10);
  // This replaces a folder that knew of the 100 with one that does not. The amount is then known
  // just to the first server, which must give it back.
  copy("second", "first");
  for (const char* server : {FriendsAddress, Address}) play(server, "first", 1000);
  // The sum is 1000 at the start, 1 before the copy, 100 and 10 played apart, and 1000 with each
  // server. Each amount counts once, whichever server or folder knew of it.
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 3111);
}

TEST_F(SecondDeviceTest, AfterALogOutSomebodyElsePlaysOnAndEveryCodeStillLeadsHere) {
  ASSERT_TRUE(Start("first"));
  const std::string player = UserUtils::UserId();
  GlobalSaveData::SetLevelForDebug(3);
  std::vector<std::string> codes;
  // Two persons log in one after the other on the same device without a new game beginning. Each
  // receives a code, and below both codes must lead to the one player.
  for (const char* person : {"person2", "person3"}) {
    LogIn(person);
    ASSERT_TRUE(WaitFor("ConnectionStatusInformationPopup"));
    codes.push_back(LocalSocialNetwork::Current().DeviceCode());
    EXPECT_NE(codes.back(), "") << person;
    Do("key back");
    FacebookConnectionManager::Logout();
    World->Run(1);
  }
  Exchange();
  for (const std::string& code : codes) {
    ASSERT_TRUE(Start("device of " + code));
    LogIn(code);  // a new game is left without a question
    Exchange();
    EXPECT_EQ(UserUtils::UserId(), player);
    EXPECT_EQ(GlobalSaveData::Level(), 3);
    FacebookConnectionManager::Logout();
    World->Run(1);
    EXPECT_FALSE(IsOpen("ConfirmationPopup"));
  }
}

TEST_F(SecondDeviceTest, WhatIsWonOnEitherDeviceCountsOnce) {
  ASSERT_TRUE(Start("first"));
  const std::string player = UserUtils::UserId();
  ASSERT_TRUE(Link());
  Earn(500);
  // Three levels lead from 1 to 4 here, and one more on the second device leads to 5. The levels
  // won on the two devices add up.
  for (int i = 0; i < 3; ++i) GlobalSaveData::IncrementLevel();
  Exchange();

  ASSERT_TRUE(Start("second"));
  ASSERT_TRUE(Link());
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1500);
  Earn(70);
  GlobalSaveData::IncrementLevel();
  GlobalSaveData::SetUsername("Ann");
  Exchange();
  EXPECT_EQ(Owned(), OnServer());

  ASSERT_TRUE(Start("first"));
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1570);
  EXPECT_EQ(GlobalSaveData::Level(), 5);
  EXPECT_EQ(GlobalSaveData::Username(), "Ann");
  Earn(8);
  Exchange();
  EXPECT_EQ(Owned(), OnServer());

  // Both play without a network, and then one after the other gets it back.
  ASSERT_TRUE(Start("second", false));
  Earn(100);
  Exchange();
  ASSERT_TRUE(Start("first", false));
  GlobalSaveData::SetUsername("Eve");
  Earn(100);
  Exchange();
  // The first device needs a second visit, because at the first one the server has not yet heard
  // of what the second device earned.
  for (const char* device : {"first", "second", "first"}) ASSERT_TRUE(Start(device));
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1778);
  EXPECT_EQ(GlobalSaveData::Username(), "Eve");
  EXPECT_EQ(GlobalSaveData::Level(), 5);
  EXPECT_EQ(Owned(), OnServer());
}

TEST_F(SecondDeviceTest, ARestoredServerTakesNothingFromEitherDevice) {
  ASSERT_TRUE(Start("first"));
  ASSERT_TRUE(Link());
  Earn(1000);
  Exchange();
  ASSERT_TRUE(Start("second"));
  ASSERT_TRUE(Link());
  World.reset();
  // The backup is taken between worlds, when 2000 gold and level 1 are known. What the two devices
  // do next is missing from it.
  std::filesystem::copy(_root / "server", _root / "backup", std::filesystem::copy_options::recursive);

  const auto play = [this](const char* device, const char* name) {
    ASSERT_TRUE(Start(device));
    for (int i = 0; i < 3; ++i) {
      GlobalSaveData::IncrementLevel();
      Earn(100);
    }
    Spend(30);
    GlobalSaveData::SetUsername(name);
    Exchange();
  };
  // Each turn brings three levels and 300 - 30 = 270 gold, so the second device ends with level 7
  // and 2540.
  play("first", "Ann");
  play("second", "Eve");
  const BackendServiceManager::UserData owned = Owned();
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 2540);
  EXPECT_EQ(GlobalSaveData::Level(), 7);
  World.reset();
  std::filesystem::remove_all(_root / "server");
  std::filesystem::rename(_root / "backup", _root / "server");

  ASSERT_TRUE(Start("first"));  // it has never heard of what the second one did
  // The restored server has 2000, and the first device tells it again of its own 270. The 270 of
  // the second device come back when that one reports, which the loop below checks on both.
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 2270);
  EXPECT_EQ(GlobalSaveData::Username(), "Ann");
  EXPECT_EQ(Owned(), OnServer());
  for (const char* device : {"second", "first"}) {
    SCOPED_TRACE(device);
    ASSERT_TRUE(Start(device));
    EXPECT_EQ(Owned(), owned);
    EXPECT_EQ(Owned(), OnServer());
    EXPECT_EQ(GlobalSaveData::Username(), "Eve");
  }
}

// Somebody has started the server with an empty folder, and finds the right one later.
TEST_F(SecondDeviceTest, AServerThatLosesItsDataForAWhileHasTheSamePlayerAllTheTime) {
  const std::string code = StartFirstDevice(), player = UserUtils::UserId();
  const auto join = [&](const char* device) {
    ASSERT_TRUE(Start(device));
    LogIn(code);
    Exchange();
    EXPECT_EQ(UserUtils::UserId(), player) << device;
  };
  ASSERT_TRUE(Start("first"));
  GlobalSaveData::SetLevelForDebug(30);
  Earn(1000);
  Exchange();
  GlobalSaveData::SetUsername("Ann");
  TeamManager::Instance()->CreateMyTeam("1", "Knots", "", true, 0, {});
  Exchange();
  join("second");
  Spend(400);
  Exchange();
  // The gold is read rather than written as a number, since the team has its price. The later
  // checks just follow its changes.
  int gold = GlobalSaveData::PlayerGold();
  const auto play = [&](const char* device, bool hasTeam) {
    SCOPED_TRACE(device);
    ASSERT_TRUE(Start(device));
    Earn(70);
    Exchange();
    EXPECT_EQ(UserUtils::UserId(), player);
    // The macro evaluates its arguments once, so the expected gold grows by 70 with each turn and
    // carries on to the next device.
    EXPECT_EQ(GlobalSaveData::PlayerGold(), gold += 70);
    EXPECT_EQ(GlobalSaveData::Username(), "Ann");
    EXPECT_EQ(Owned(), OnServer());
    EXPECT_EQ(TeamManager::MyPlayerTeamData() != nullptr, hasTeam);
  };
  // The server is now empty, and the devices have to make the player known to it again. The team
  // was stored with the server alone, so it is absent until the old folder returns.
  UseServerFolder("lost", "");
  for (const char* device : {"second", "first"}) play(device, false);
  // A device that joins by the old code during this time must find the same player, too, and is
  // among those that later meet the restored server.
  join("third");
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold);
  UseServerFolder("interim", "lost");
  // The returned folder knows nothing of the turns played in between. The devices must bring them
  // along, and each sees the gold of those before it.
  for (const char* device : {"first", "third", "second", "first"}) play(device, true);
}

TEST_F(SecondDeviceTest, ARunningGameTellsAnEmptiedServerEverything) {
  const std::string code = StartFirstDevice(), player = UserUtils::UserId();
  GlobalSaveData::SetUsername("Ann");
  Exchange();
  // The old host is let go before its folder is removed, and the new one starts on an empty
  // folder. The game keeps running all the while, so it cannot rely on a start to send everything
  // again.
  Engine::Http::Current().SetHost(Address, nullptr);
  std::filesystem::remove_all(_root / "server");
  Engine::Http::Current().SetHost(Address, std::make_shared<Server::Host>(_root / "server"));
  Earn(5);
  Exchange();
  ASSERT_TRUE(Start("second"));
  LogIn(code);
  Exchange();
  EXPECT_EQ(UserUtils::UserId(), player);
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1005);
  EXPECT_EQ(GlobalSaveData::Username(), "Ann");
  World.reset();
  // With the world closed, the test opens the server's data itself and reads the name from the
  // player's record there, apart from what the devices have in their saves.
  Server::Backend server(_root / "server");
  EXPECT_EQ(server.NewCall({}, {}).Records.Get<Server::Player>(player).Username, "Ann") << "others see it";
}

// A backend may give no secret.
TEST_F(SecondDeviceTest, AnAccountWithoutASecretIsFoundAgainWithWhatWasWonMeanwhile) {
  ASSERT_TRUE(Start("neighbour"));  // has the first id, which a scripted server repeats
  ASSERT_TRUE(Start("first"));
  const std::string player = UserUtils::UserId();
  // The secret is cleared before the save below, so the next start finds an account that cannot
  // prove to an empty server who it was.
  BackendAccounts::Present()->secret.clear();
  Earn(500);
  Exchange();
  SaveManager::SaveAll();
  UseServerFolder("lost", "");
  std::string substitute;
  // The first start gets a substitute account, and the second one must find that same account
  // again instead of making a third.
  for (int start = 0; start < 2; ++start) {
    ASSERT_TRUE(Start("first"));
    if (start == 0) substitute = UserUtils::UserId();
    EXPECT_NE(UserUtils::UserId(), player);
    EXPECT_EQ(UserUtils::UserId(), substitute);
    GlobalSaveData::IncrementLevel();
    Earn(100);
    Exchange();
    EXPECT_EQ(Owned(), OnServer());
  }
  UseServerFolder("interim", "lost");
  for (int start = 0; start < 2; ++start) {
    ASSERT_TRUE(Start("first"));
    EXPECT_EQ(UserUtils::UserId(), player);
    // The two levels and the 2 x 100 gold were won under the substitute. They are added to what
    // the old account had: level 1 and 1500 gold. The second start shows that they are not added
    // again.
    EXPECT_EQ(GlobalSaveData::Level(), 3);
    EXPECT_EQ(GlobalSaveData::PlayerGold(), 1700);
    EXPECT_EQ(Owned(), OnServer());
  }
}

TEST_F(SecondDeviceTest, AWonRaceKeepsItsPrizeWhileTheOtherDeviceIsInTheNextWeek) {
  Time::UseSteppedClock(std::chrono::sys_days(std::chrono::year(2026) / 3 / 3) + std::chrono::hours(10));
  ASSERT_TRUE(Start("first"));
  ASSERT_TRUE(Link());
  Do("debug level 60");
  Exchange();
  ASSERT_TRUE(Start("second"));
  ASSERT_TRUE(Link());
  ASSERT_TRUE(Start("second", false));
  // The finished race is put in place without a network and saved, so that just the second device
  // knows of the prize.
  RushRace().Initialize(Time::Utc(), RushEventState::Finished, 0, RushEventPlayerInformation(), {}, {});
  ++RushEventSaveData::joinCount;
  SaveManager::SaveAll();
  ASSERT_TRUE(RushRace().CanPlayerGetRewards());

  Engine::SkipSteppedClock(7 * 86400);
  // The first device starts a week later and saves its own state of the event. That newer state
  // must not replace the race whose prize still waits on the second one.
  ASSERT_TRUE(Start("first"));
  SaveManager::SaveAll();
  ASSERT_TRUE(Start("second"));
  EXPECT_TRUE(RushRace().CanPlayerGetRewards());
}

// The same hunt returns each weekend, and where the other device is, or by its clock, another day's hunt may be
// running.
TEST_F(SecondDeviceTest, NoDeviceTakesItsHuntForThatOfTheOther) {
  const auto play = [this](const char* device, DateTime time, int zone, int items) {
    Time::UseSteppedClock(time, std::chrono::hours(zone));
    ASSERT_TRUE(Start(device));
    PlayerEventProgression::VirtualProgress = items;
    PlayerEventProgression::OnLevelFinished(true, "1", 60);
    SaveManager::SaveAll();
    Exchange();
  };
  // Plays a level with no items, which brings the event up to date without progress, and then
  // compares the id of the hunt and its step.
  const auto expectStep = [&play](const char* device, DateTime time, int zone, int event, int step) {
    play(device, time, zone, 0);
    EXPECT_EQ(std::pair(PlayerEventSaveData::EventID(), PlayerEventSaveData::CurrentMissionStep()),
              std::pair(event, step));
  };
  const DateTime saturday = std::chrono::sys_days(std::chrono::year(2026) / 3 / 7) + std::chrono::hours(12);
  // 32 hours after Saturday noon it is Sunday 20:00 UTC. With nine hours more it is already Monday
  // morning, while with eight hours less it is still Sunday noon, so two different hunts run at
  // the same moment.
  const DateTime next = saturday + std::chrono::days(7), monday = next + std::chrono::hours(32);
  Time::UseSteppedClock(saturday);
  LinkBoth(60);
  play("second", saturday, 0, 300);
  expectStep("second", saturday, 0, 203, 5);
  play("first", next, 0, 15);
  // The hunt has the id 203 in both weeks, so the id alone cannot tell them apart. Step 2 shows
  // that the 15 items count from a fresh start and not on top of last week's step 5.
  expectStep("second", next, 0, 203, 2);

  expectStep("second", monday, 9, 202, 0);  // Tokyo
  play("second", monday, 9, 60);
  // The devices take turns twice, so that each one loads what the other has saved. Neither step
  // may pass to the other hunt.
  for (int turn = 0; turn < 2; ++turn) {
    expectStep("first", monday, -8, 203, 2);  // Los Angeles
    expectStep("second", monday, 9, 202, 1);
  }
}

// The price is known only after the refresh that follows the foundation.
TEST_F(SecondDeviceTest, ATeamIsPaidForOnce) {
  ASSERT_TRUE(Start("first"));
  ASSERT_TRUE(Link());
  GlobalSaveData::SetLevelForDebug(30);
  Earn(1000);
  Exchange();
  GlobalSaveData::SetUsername("Ann");
  TeamManager::Instance()->CreateMyTeam("1", "Knots", "", true, 0, {});
  Exchange();
  ASSERT_TRUE(TeamManager::Instance()->MyPlayerTeamData());
  // From 2000 gold the team costs 100. The later 1910 includes the 10 from the second device, and
  // would be lower if the price were taken again.
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1900);
  EXPECT_EQ(Owned(), OnServer());

  ASSERT_TRUE(Start("second"));
  ASSERT_TRUE(Link());
  Earn(10);
  Exchange();
  ASSERT_TRUE(Start("first"));
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1910);
  EXPECT_EQ(Owned(), OnServer());
}

TEST_F(SecondDeviceTest, ATeamIsPaidForThoughTheGameEndsBeforeTheAnswer) {
  int founded = 0;
  // The game is ended after zero to three short frames, so that the request is interrupted at
  // different points. Each round uses a device of its own and thus begins without a team.
  for (int frames = 0; frames < 4; ++frames) {
    SCOPED_TRACE(frames);
    const std::string device = Format("device {}", frames);
    ASSERT_TRUE(Start(device));
    GlobalSaveData::SetLevelForDebug(30);
    Earn(1000);
    Exchange();
    GlobalSaveData::SetUsername("Ann");
    TeamManager::Instance()->CreateMyTeam("1", "Knots", "", true, 0, {});
    for (int frame = 0; frame < frames; ++frame) World->Step(0.01f);
    ASSERT_TRUE(Start(device));  // as after a kill
    const bool hasTeam = TeamManager::Instance()->MyPlayerTeamData() != nullptr;
    founded += hasTeam;
    // Team and payment must go together: 1900 gold with a team and the full 2000 without.
    EXPECT_EQ(GlobalSaveData::PlayerGold(), hasTeam ? 1900 : 2000);
    EXPECT_EQ(Owned(), OnServer());
  }
  // If no round had founded a team, the check above would have seen just the simple case.
  EXPECT_GT(founded, 0);
}

TEST_F(SecondDeviceTest, WhatAnotherDeviceDoesWaitsForTheEndOfTheLevel) {
  ASSERT_TRUE(Start("first"));
  ASSERT_TRUE(StartLevel());
  // These events come as if from another device: one brings level 7, the other one life. Both are
  // on the server while the level here is still being played.
  Send("mutation($events: AWSJSON!) { syncEvents(events: $events) }", "events",
       R"([{"device": "other", "number": 1, "key": "levelv2", "value": 7, "count": 1},
           {"device": "other", "number": 2, "key": "health", "value": 1, "count": 1}])");
  RenameElsewhere();
  World->Run(1);
  Do("away 1");  // it looks for changes when it comes back
  MarketingSDK::BackendServiceManager().GetUserDataRequestWithAllKeys();
  Exchange();
  ASSERT_EQ(GameStatus::CurrentGameState, GameState::Gameplay);
  // Level and name must stay as they were while the level runs, and both arrive after it has been
  // left.
  EXPECT_EQ(GlobalSaveData::Level(), 1);
  EXPECT_NE(GlobalSaveData::Username(), "Eve");
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 5) << "the most there can be";

  Game().OnLevelFullQuit();
  Exchange();
  EXPECT_EQ(GlobalSaveData::Level(), 7);
  EXPECT_EQ(GlobalSaveData::Username(), "Eve");
  EXPECT_EQ(Owned(), OnServer());
}

TEST_F(SecondDeviceTest, AKilledLevelCostsItsLifeOnceThoughTheOtherDeviceWasUsedSince) {
  LinkBoth();
  int lives = 5;
  for (const bool isWonElsewhere : {false, true}) {
    ASSERT_TRUE(Start("first"));
    GlobalSaveData::IncreaseWinStreakCount();
    ASSERT_TRUE(StartLevel());
    Exchange();
    ASSERT_TRUE(Start("second"));
    // The comparison uses the old number and then lowers it. In the first round the second device
    // still sees 5 lives, and the checks after the first device has returned expect 4; the second
    // round goes from 4 to 3.
    EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), lives--) << "the first device may still play";
    if (isWonElsewhere) GlobalSaveData::IncrementLevel();
    SaveManager::SaveAll();
    Exchange();
    for (const char* device : {"first", "second", "first"}) {
      ASSERT_TRUE(Start(device));
      EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), lives) << device;
      // The killed level ends the streak of one win, unless the second device has won a level
      // since. The life is lost in both cases.
      EXPECT_EQ(GlobalSaveData::_winStreakCount, isWonElsewhere ? 1 : 0) << device;
    }
  }
}

TEST_F(SecondDeviceTest, ALevelThatBeginsWhileTheSavesLoadKeepsItsData) {
  ASSERT_TRUE(Start("first"));
  bool isFound = false;
  SaveManager::OnChangedElsewhere.Add(this, [&isFound] { isFound = true; });
  int refused = 0;
  // The level begins a growing number of frames after the other device's change has been noticed,
  // so that it falls into different stages of loading.
  for (int frames = 0; frames < 8; ++frames) {
    SCOPED_TRACE(frames);
    const std::string name = Format("Eve {}", frames);
    isFound = false;
    RenameElsewhere(name);
    World->Run(1);
    Do("away 1");
    ASSERT_TRUE(World->RunUntil([&] { return isFound; }, 60));
    for (int frame = 0; frame < frames; ++frame) World->Step(1.0f / 60);
    // Once the scene is being loaded again it is too late to begin a level, so the later rounds
    // would have nothing to test.
    if (Engine::Loop::Of<SceneReload>().IsRunning()) break;
    const std::string before = GlobalSaveData::Username();
    Game().StartGameplay();
    World->Run(5);
    EXPECT_EQ(GameManager::CurrentGameState, GameState::Gameplay);
    EXPECT_EQ(GlobalSaveData::Username(), before);
    // Counts the rounds in which the new name had not arrived when the level began. Just those
    // show that the level holds the change back until its end.
    refused += before != name;
    Game().OnLevelFullQuit();
    Exchange();
    EXPECT_EQ(GlobalSaveData::Username(), name);
  }
  EXPECT_GT(refused, 1);
}

TEST_F(SecondDeviceTest, TheSavesOfAnotherDeviceTakeNoRewardBack) {
  ASSERT_TRUE(Start("first"));
  // The backend hears of a claimed reward with the next fetch.
  GlobalSaveData::IncreaseGold(500, DiffInfo{DiffReason::badge_event, DiffReasonAction::badge_event_earn}, false);
  RenameElsewhere();
  World->Run(1);
  Do("away 1");
  Exchange();
  EXPECT_EQ(GlobalSaveData::Username(), "Eve");
  // The saves from elsewhere were made without the 500. Loading them must not take back a gain
  // that this device has not reported yet.
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1500);
  EXPECT_EQ(Owned(), OnServer());
}

TEST_F(SecondDeviceTest, ADialogueIsOverWhenTheOtherDeviceIsInTheNextPlace) {
  using Places = Game::MetaScene::MetaSceneSaveData;
  ASSERT_TRUE(Start("first"));
  ASSERT_TRUE(Link());
  // The first device stores that a dialogue is due. The second ends it and moves on to the next
  // place, and after that the first must not show it again.
  Places::SetIsDialogueDue(true);
  Exchange();
  ASSERT_TRUE(Start("second"));
  ASSERT_TRUE(Link());
  EXPECT_TRUE(Places::_isDialogueDue);
  Places::SetIsDialogueDue(false);
  Places::SwitchToNextMetaScene();
  Exchange();
  ASSERT_TRUE(Start("first"));
  Exchange();
  EXPECT_EQ(Places::MetaSceneLevel(), 2);
  EXPECT_FALSE(Places::_isDialogueDue);
}

// Otherwise two games of the player that are open at once would make each other load it again without end.
TEST_F(SecondDeviceTest, LoadingTheSceneAgainChangesNothingForTheOtherDevice) {
  // Collects the synced fields of the save classes as text. Those that are fetched or belong to
  // the device are left out, since a difference in them does not count here.
  const auto findSaved = [] {
    std::map<std::string, std::string> fields;
    for (const SaveClassRecord& record : SaveClasses::All())
      for (const Engine::RecordMember& field : record.Fields().Members)
        if (record.IsSynced(field) && record.RuleOf(field).How != Merge::Fetched &&
            record.RuleOf(field).How != Merge::OfDevice)
          fields[Format("{}.{}", record.Name, field.Name)] = ToText(Engine::WriteValue(*field.Type, field.In()));
    return fields;
  };
  ASSERT_TRUE(Start("first"));
  GlobalSaveData::SetLevelForDebug(300);
  Do("debug lives 3");
  std::map<std::string, std::string> before;
  // The state is taken anew in each round, so the check at the end compares just what the last
  // reload has changed.
  for (int reload = 0; reload < 12; ++reload) {  // the first ones show what opens by itself
    before = findSaved();
    Engine::Loop::Of<SceneReload>().Begin();
    World->Run(10.3);
    Signals::Get<RequestSendIAPInfoUpdateForOffers>().Dispatch();  // as when the other device has earned gold
    World->Run(1);
  }
  EXPECT_THAT(findSaved(), testing::ContainerEq(before));
}

// One device has seen its end while the other one played on without a network.
TEST_F(SecondDeviceTest, AnEndedSeasonHasTheStepsOfBothDevices) {
  using Saved = JourneyPassEventSaveData;
  // Builds a season of two steps with the given points; the flag marks the reward of the first
  // step as collected. The id is the same each time, so the results count as states of one season.
  const auto season = [](int first, int second, bool isCollected) {
    JourneyPassEventData made;
    made.eventId = "season-1";
    made.journeyPassEventStepDatas = {{.stepId = 1, .collectedPoint = first, .freeRewardsAreCollected = isCollected},
                                      {.stepId = 2, .collectedPoint = second}};
    return made;
  };
  SaveClasses::ResetStaticVariables();
  // The season is at once the current one on one side and the previous one on the other. It must
  // end up as the previous one, with the collected first step of the former and the 4 points of
  // the latter.
  Saved::JourneyPassEventData = season(5, 0, true);
  Saved::PreviousJourneyPassEventData = season(5, 4, false);
  Saved::OnRestored();
  EXPECT_FALSE(Saved::JourneyPassEventData);
  ASSERT_TRUE(Saved::PreviousJourneyPassEventData);
  // This reference points into the previous season, which the next OnRestored removes. It must not
  // be used after that call.
  const auto& steps = Saved::PreviousJourneyPassEventData->journeyPassEventStepDatas;
  EXPECT_TRUE(steps[0].freeRewardsAreCollected);
  EXPECT_EQ(steps[1].collectedPoint, 4);

  // Another device has collected more of it meanwhile, and has it among the older ones.
  JourneyPassEventData collected = season(5, 6, true);
  collected.journeyPassEventStepDatas[1].freeRewardsAreCollected = true;
  // With the second step collected as well, nothing is left to claim. The season must then stay
  // among the dropped ones, once, with the higher 6 points rather than 4.
  Saved::DroppedSeasons = {collected};
  Saved::OnRestored();
  EXPECT_FALSE(Saved::PreviousJourneyPassEventData) << "nothing is left to collect";
  ASSERT_EQ(Saved::DroppedSeasons.size(), 1u);
  EXPECT_EQ(Saved::DroppedSeasons[0].journeyPassEventStepDatas[1].collectedPoint, 6);
  Saved::DroppedSeasons.clear();
  Saved::PreviousJourneyPassEventData.reset();
}

TEST_F(SecondDeviceTest, AStepOfTheSeasonThatBothDevicesCollectIsPaidOnce) {
  ASSERT_TRUE(Start("first"));
  GlobalSaveData::SetLevelForDebug(40);
  ASSERT_TRUE(Link());
  // The season has to be there before the player can join and gain points for it.
  ASSERT_TRUE(World->RunUntil([] { return JourneyPassEventSaveData::JourneyPassEventData.has_value(); }, 60));
  JourneyPassEventManager::SetTutorialShown();
  JourneyPassEventManager::Join();
  JourneyPassEventManager::Instance()->ProcessGainedPoints(5);
  Exchange();
  ASSERT_TRUE(Start("second"));
  ASSERT_TRUE(Link());

  // The second device claims without a network, so the first one cannot know of it and claims the
  // same step in its own right. The gold after the first claim is what must remain when both have
  // reported.
  ASSERT_TRUE(Start("second", false));
  const int gold = GlobalSaveData::PlayerGold();
  EXPECT_FALSE(JourneyPassEventManager::Instance()->ClaimAllRewards().empty());
  const int paid = GlobalSaveData::PlayerGold();
  EXPECT_GT(paid, gold);
  ASSERT_TRUE(Start("first"));
  EXPECT_FALSE(JourneyPassEventManager::Instance()->ClaimAllRewards().empty());
  Exchange();
  ASSERT_TRUE(Start("second"));
  EXPECT_EQ(GlobalSaveData::PlayerGold(), paid);
  EXPECT_EQ(Owned(), OnServer());
}

// The day of the gifts begins at 9:00 on each device, and an hour later on the second one.
TEST_F(SecondDeviceTest, ADailyGiftIsPaidOnceInTwoTimeZones) {
  using namespace std::chrono_literals;
  const DateTime day = std::chrono::sys_days(std::chrono::year(2026) / 3 / 3);
  Time::UseSteppedClock(day + 5h);
  LinkBoth();
  // Times are in UTC, and 32h + 10min is 8:10 on the second day. The first device is an hour
  // ahead, so its day begins at 8:00 UTC and that of the second at 9:00. At 9:10 the second has
  // reached the new day, but the first took its gift at 8:10. On the third day the second comes
  // first, at 57h + 10min, and gets it.
  const struct {
    const char* Device;
    std::chrono::minutes Time;
    bool HasGift;
  } visits[] = {{"first", 8h + 10min, true},    {"second", 8h + 20min, false},  {"second", 9h + 10min, false},
                {"first", 9h + 20min, false},   {"second", 32h + 10min, false}, {"first", 32h + 20min, true},
                {"second", 33h + 10min, false}, {"second", 57h + 10min, true},  {"first", 57h + 20min, false}};
  for (const auto& visit : visits) {
    SCOPED_TRACE(&visit - visits);
    Time::UseSteppedClock(day + visit.Time, visit.Device == std::string("first") ? 1h : 0h);
    ASSERT_TRUE(Start(visit.Device));
    const auto before = Owned();
    if (!DailyRewardSaveData::IsDailyRewardClaimed) Signals::Get<DailyRewardIsTakenSignal>().Dispatch();
    // The gift may be asked for on a visit where it has already been paid, so the balances tell
    // whether it was really granted.
    EXPECT_EQ(Owned() != before, visit.HasGift);
    Exchange();
    EXPECT_EQ(Owned(), OnServer());
  }
}

// The device that has asked for the reward ends before the answer, and the server may be restored from a backup.
TEST_F(SecondDeviceTest, ARaceIsPaidOnce) {
  using Race = LevelRaceEventManager;
  // The other events are put out of reach, so that the 15 won levels bring no rewards beside the
  // race and the gold can be compared exactly.
  for (const char* event : {"SevenStreakEventUnlockLevel", "RushEventUnlockLevel", "ProgressiveEventStartLevel",
                            "BadgeRaceEventUnlockLevel"})
    SetRemote(event, "9999");
  SetRemote("JourneyPassIsActive", "false");
  const auto startAndCollect = [this](const std::string& device) {
    ASSERT_TRUE(Start(device));
    if (Race::Instance()->UserStatus() == Race::Status::rewarded) {
      Signals::Get<RequestShowLevelRaceEventPopup>().Dispatch(false);
      if (WaitFor("LevelRaceEvent_Popup")) Do("tap LevelRaceEvent_Popup/collect");
    }
    // Up to 40 taps, half a second apart, go through the reward popups for 20 seconds. Nothing is
    // tapped while no such popup is open.
    for (int taps = 0; taps < 40; ++taps, World->Run(0.5))
      if (IsOpen("BaseRewardEarnPopup")) Do(Format("tap 540 {}", Engine::Screen::Current().Height() / 2 + 700));
  };

  DateTime begin = std::chrono::sys_days(std::chrono::year(2026) / 3 / 3) + std::chrono::hours(12);
  Time::UseSteppedClock(begin);
  for (const char* device : {"second", "first"}) {
    ASSERT_TRUE(Start(device));
    ASSERT_TRUE(Link());
  }
  Do("debug level 60");
  Exchange();
  for (const bool isRestored : {false, true}) {
    SCOPED_TRACE(isRestored);
    Time::UseSteppedClock(begin);
    // The second round begins two weeks later, so that it gets a race of its own.
    begin += std::chrono::days(14);
    ASSERT_TRUE(Start("first"));
    Race::Instance()->GetLeaderboard(true, false);
    World->Run(3);
    Race::Instance()->TryJoin();
    World->Run(3);
    for (int level = 0; level < 15; ++level) Signals::Get<LevelFinished>().Dispatch(true);
    Exchange();
    ASSERT_EQ(Race::Instance()->UserStatus(), Race::Status::rewarded);
    const int before = GlobalSaveData::PlayerGold();
    World.reset();
    // The backup is taken when the race is won but its prize has not been asked for.
    std::filesystem::copy(_root / "server", _root / "backup", std::filesystem::copy_options::recursive);

    ASSERT_TRUE(Start("first"));
    Signals::Get<RequestShowLevelRaceEventPopup>().Dispatch(false);
    ASSERT_TRUE(WaitFor("LevelRaceEvent_Popup"));
    // The request for the prize loses its answer, and the next start ends the game soon after, so
    // the device cannot know whether it was paid.
    std::dynamic_pointer_cast<Server::Host>(Engine::Http::Current().HostOf(Address))
        ->RunCommand("answer levelRaceAction/getReward lost");
    Do("tap LevelRaceEvent_Popup/collect");
    World->Run(1);
    // In the second round the first device collects the prize, and then the server goes back to
    // the state before that. It would offer the prize again to whoever comes next.
    if (isRestored) {
      startAndCollect("first");
      World.reset();
      std::filesystem::remove_all(_root / "server");
      std::filesystem::rename(_root / "backup", _root / "server");
    }
    for (const char* device : {"second", "first", "second"}) startAndCollect(device);
    // Both rounds may add the prize of 1000 once, whichever device has collected it and whatever
    // the server remembers.
    EXPECT_EQ(GlobalSaveData::PlayerGold(), before + 1000);
    EXPECT_EQ(Owned(), OnServer());
    // The next round copies the server to this name again and must not find the old files there.
    std::filesystem::remove_all(_root / "backup");
  }
}

TEST_F(SecondDeviceTest, AGiftThatBothDevicesTakeIsPaidOnce) { ExpectEachGiftOnce("first", "second"); }
// Here the second device, which took its gifts last, is the first to report. The result must
// follow the order of the reports and not that of the taking.
TEST_F(SecondDeviceTest, AGiftIsPaidOnceInWhateverOrderTheDevicesReturn) { ExpectEachGiftOnce("second", "first"); }

}  // namespace
