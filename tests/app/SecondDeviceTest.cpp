#include "engine/draw/Screen.h"
#include "engine/frame/SteppedClock.h"
#include "events/races/LevelRaceEventManager.h"
#include "events/rush/RushEventSaveData.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamManager.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "support/DevicesTest.h"

namespace {

using SecondDeviceTest = DevicesTest;

TEST_F(SecondDeviceTest, LinkingAKnownAccountSwitchesToItsProgressAndKeepsTheOther) {
  ASSERT_TRUE(Start("first"));
  const std::string player = UserUtils::UserId();
  GlobalSaveData::SetLevelForDebug(40);
  Earn(500);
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
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1500);
  EXPECT_EQ(Owned(), OnServer());

  GlobalSaveData::SetLevelForDebug(41);  // reaches the other device with the saves
  World->Run(5);
  ASSERT_TRUE(Start("first"));
  EXPECT_EQ(GlobalSaveData::Level(), 41);

  ASSERT_TRUE(Start("second"));
  Do("debug account");
  Exchange();
  EXPECT_EQ(UserUtils::UserId(), other);
  EXPECT_EQ(GlobalSaveData::Level(), 3);
  EXPECT_EQ(Owned(), OnServer());
}

TEST_F(SecondDeviceTest, WhatIsWonOnEitherDeviceCountsOnce) {
  ASSERT_TRUE(Start("first"));
  const std::string player = UserUtils::UserId();
  ASSERT_TRUE(Link());
  Earn(500);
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
  play("first", "Ann");
  play("second", "Eve");
  const BackendServiceManager::UserData owned = Owned();
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 2540);
  EXPECT_EQ(GlobalSaveData::Level(), 7);
  World.reset();
  std::filesystem::remove_all(_root / "server");
  std::filesystem::rename(_root / "backup", _root / "server");

  ASSERT_TRUE(Start("first"));  // it has never heard of what the second one did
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

TEST_F(SecondDeviceTest, AWonRaceKeepsItsPrizeWhileTheOtherDeviceIsInTheNextWeek) {
  Time::UseSteppedClock(std::chrono::sys_days(std::chrono::year(2026) / 3 / 3) + std::chrono::hours(10));
  ASSERT_TRUE(Start("first"));
  ASSERT_TRUE(Link());
  Do("debug level 60");
  Exchange();
  ASSERT_TRUE(Start("second"));
  ASSERT_TRUE(Link());
  ASSERT_TRUE(Start("second", false));
  RushRace().Initialize(Time::Utc(), RushEventState::Finished, 0, RushEventPlayerInformation(), {}, {});
  ++RushEventSaveData::joinCount;
  SaveManager::SaveAll();
  ASSERT_TRUE(RushRace().CanPlayerGetRewards());

  Engine::SkipSteppedClock(7 * 86400);
  ASSERT_TRUE(Start("first"));
  SaveManager::SaveAll();
  ASSERT_TRUE(Start("second"));
  EXPECT_TRUE(RushRace().CanPlayerGetRewards());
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
    EXPECT_EQ(GlobalSaveData::PlayerGold(), hasTeam ? 1900 : 2000);
    EXPECT_EQ(Owned(), OnServer());
  }
  EXPECT_GT(founded, 0);
}

TEST_F(SecondDeviceTest, WhatAnotherDeviceDoesWaitsForTheEndOfTheLevel) {
  ASSERT_TRUE(Start("first"));
  ASSERT_TRUE(StartLevel());
  Send("mutation($events: AWSJSON!) { syncEvents(events: $events) }", "events",
       R"([{"device": "other", "number": 1, "key": "levelv2", "value": 7, "count": 1},
           {"device": "other", "number": 2, "key": "health", "value": 1, "count": 1}])");
  RenameElsewhere();
  World->Run(1);
  Do("away 1");  // it looks for changes when it comes back
  MarketingSDK::BackendServiceManager().GetUserDataRequestWithAllKeys();
  Exchange();
  ASSERT_EQ(GameStatus::CurrentGameState, GameState::Gameplay);
  EXPECT_EQ(GlobalSaveData::Level(), 1);
  EXPECT_NE(GlobalSaveData::Username(), "Eve");
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 5) << "the most there can be";

  Game().OnLevelFullQuit();
  Exchange();
  EXPECT_EQ(GlobalSaveData::Level(), 7);
  EXPECT_EQ(GlobalSaveData::Username(), "Eve");
  EXPECT_EQ(Owned(), OnServer());
}

TEST_F(SecondDeviceTest, ALevelThatBeginsWhileTheSavesLoadKeepsItsData) {
  ASSERT_TRUE(Start("first"));
  bool isFound = false;
  SaveManager::OnChangedElsewhere.Add(this, [&isFound] { isFound = true; });
  int refused = 0;
  for (int frames = 0; frames < 8; ++frames) {
    SCOPED_TRACE(frames);
    const std::string name = Format("Eve {}", frames);
    isFound = false;
    RenameElsewhere(name);
    World->Run(1);
    Do("away 1");
    ASSERT_TRUE(World->RunUntil([&] { return isFound; }, 60));
    for (int frame = 0; frame < frames; ++frame) World->Step(1.0f / 60);
    if (Engine::Loop::Of<SceneReload>().IsRunning()) break;
    const std::string before = GlobalSaveData::Username();
    Game().StartGameplay();
    World->Run(5);
    EXPECT_EQ(GameManager::CurrentGameState, GameState::Gameplay);
    EXPECT_EQ(GlobalSaveData::Username(), before);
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
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1500);
  EXPECT_EQ(Owned(), OnServer());
}

// Otherwise two games of the player that are open at once would make each other load it again without end.
TEST_F(SecondDeviceTest, LoadingTheSceneAgainChangesNothingForTheOtherDevice) {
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
  for (int reload = 0; reload < 12; ++reload) {  // the first ones show what opens by itself
    before = findSaved();
    Engine::Loop::Of<SceneReload>().Begin();
    World->Run(10.3);
    Signals::Get<RequestSendIAPInfoUpdateForOffers>().Dispatch();  // as when the other device has earned gold
    World->Run(1);
  }
  EXPECT_THAT(findSaved(), testing::ContainerEq(before));
}

TEST_F(SecondDeviceTest, AStepOfTheSeasonThatBothDevicesCollectIsPaidOnce) {
  ASSERT_TRUE(Start("first"));
  GlobalSaveData::SetLevelForDebug(40);
  ASSERT_TRUE(Link());
  ASSERT_TRUE(World->RunUntil([] { return JourneyPassEventSaveData::JourneyPassEventData.has_value(); }, 60));
  JourneyPassEventManager::SetTutorialShown();
  JourneyPassEventManager::Join();
  JourneyPassEventManager::Instance()->ProcessGainedPoints(5);
  Exchange();
  ASSERT_TRUE(Start("second"));
  ASSERT_TRUE(Link());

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

// The device that has asked for the reward ends before the answer, and the server may be restored from a backup.
TEST_F(SecondDeviceTest, ARaceIsPaidOnce) {
  using Race = LevelRaceEventManager;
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
    std::filesystem::copy(_root / "server", _root / "backup", std::filesystem::copy_options::recursive);

    ASSERT_TRUE(Start("first"));
    Signals::Get<RequestShowLevelRaceEventPopup>().Dispatch(false);
    ASSERT_TRUE(WaitFor("LevelRaceEvent_Popup"));
    std::dynamic_pointer_cast<Server::Host>(Engine::Http::Current().HostOf(Address))
        ->RunCommand("answer levelRaceAction/getReward lost");
    Do("tap LevelRaceEvent_Popup/collect");
    World->Run(1);
    if (isRestored) {
      startAndCollect("first");
      World.reset();
      std::filesystem::remove_all(_root / "server");
      std::filesystem::rename(_root / "backup", _root / "server");
    }
    for (const char* device : {"second", "first", "second"}) startAndCollect(device);
    EXPECT_EQ(GlobalSaveData::PlayerGold(), before + 1000);
    EXPECT_EQ(Owned(), OnServer());
    std::filesystem::remove_all(_root / "backup");
  }
}

}  // namespace
