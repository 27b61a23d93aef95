#include "app/game/SceneReload.h"
#include "engine/base/Text.h"
#include "engine/draw/Screen.h"
#include "engine/storage/Files.h"
#include "events/races/LevelRaceEventManager.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "player/OwnedBalance.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/backend/LeaderboardRecords.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"
#include "server/core/Host.h"
#include "social/teams/TeamManager.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "support/FakeServer.h"
#include "support/WholeGameTest.h"

namespace {

// Two devices that take turns, and the server that they share.
class SecondDeviceTest : public WholeGameTest {
 protected:
  SecondDeviceTest() { BackendServers::Chosen = std::vector{BackendServer{"test", Address}}; }
  ~SecondDeviceTest() override { BackendServers::Chosen.reset(); }

  // Starts the game on a device, which has its own data folder, and lets it exchange what has changed.
  bool Start(const std::string& device, bool isOnline = true) {
    World.reset();
    Engine::SetDataRoot(_root / device);
    World.emplace();
    Kill();
    std::shared_ptr<Engine::NetHost> host;
    if (isOnline) {
      host = std::make_shared<Server::Host>(_root / "server");
    } else {
      const auto offline = std::make_shared<FakeServer>();
      offline->IsDown = true;
      host = offline;
    }
    Engine::Http::Current().SetHost(Address, host);
    if (!Begin()) return false;
    Exchange();
    return true;
  }
  // Long enough for the saves, too.
  void Exchange() {
    World->Run(20);
    World->RunUntil([] { return !Engine::Loop::Of<SceneReload>().IsRunning(); }, 30);
    World->Run(10);
  }

  // Links the social account, which belongs to the player who was linked first.
  bool Link() {
    bool isLinked = false;
    MarketingSDK::BackendServiceManager().ConnectFacebook(
        "ann_7", {}, {this, [&](bool success, const ConnectToFacebook&) { isLinked = success; }});
    if (!World->RunUntil([&] { return isLinked; }, 30)) return false;
    Exchange();
    return true;
  }
  void Earn(int gold) {
    Signals::Get<RequestCollectGold>().Dispatch(gold, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level},
                                                true);
  }
  void Spend(int gold) {
    Signals::Get<RequestSpendGold>().Dispatch(gold, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level},
                                              true);
  }

  static void Send(const char* query, const char* name, const char* value) {
    MarketingSDK::BackendServiceManager().SendQuery(query, {{name, value}}, 8, {});
  }
  // Another device of the player saves a new name.
  static void RenameElsewhere(const std::string& name = "Eve") {
    const std::string records = R"({"GlobalSaveData": {"_username": "\"NAME\""}})";
    Send("mutation($records: AWSJSON!) { putSave(records: $records) }", "records",
         Engine::Replace(records, "NAME", name).c_str());
  }

  static BackendServiceManager::UserData Owned() {
    BackendServiceManager::UserData owned;
    OwnedBalance::AddAll(owned);
    std::erase_if(owned, [](const auto& balance) { return balance.first.ends_with("Timer"); });
    return owned;
  }
  // What the server knows of the player, with the keys that the game owns.
  BackendServiceManager::UserData OnServer() {
    Engine::JsonValue stored;
    std::string error;
    const auto onResponse = [&](const BackendResponse& response) {
      Engine::ParseJson(*response.Data["getUserData"].AsText(), stored, error);
    };
    MarketingSDK::BackendServiceManager().SendQuery("query { getUserData }", {}, 8, {this, onResponse});
    World->RunUntil([&] { return stored.IsObject(); }, 10);
    BackendServiceManager::UserData balances = Owned();
    for (auto& [key, balance] : balances) balance = stored[key].IsText() ? *stored[key].AsText() : "0";
    return balances;
  }

  static constexpr const char* Address = "https://backend.test";
  const std::filesystem::path _root = Engine::DataRoot();
};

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
        if (record.IsSynced(field) && !(field.Flags & Fetched))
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
