/*
 * Plays the whole game from the loading scene to the menu, into levels and back, and checks what
 * the player owns after each step. The tests act through signals, direct calls and taps, and let
 * frames pass with World->Run or a wait. Progress lies in static save data, which they also write
 * directly to set up a case. Kill followed by Begin shows what was really stored, so a directly
 * written value needs a save before the Kill. Errors that a test provokes are collected with
 * TakeErrors.
 */
#include "app/debug/autoplay/AutoPlayer.h"
#include "app/game/GameManager.h"
#include "app/game/GameStartUp.h"
#include "app/game/SceneReload.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/device/Alert.h"
#include "engine/device/DeviceOverlay.h"
#include "engine/draw/Drawing.h"
#include "engine/objects/Scenes.h"
#include "engine/sound/Sounds.h"
#include "engine/storage/Files.h"
#include "events/team_progressive/TeamProgressiveEventData.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "store/ads/AdSaveData.h"
#include "store/purchases/IAPManagerSaveData.h"
#include "store/retention/MilestoneRewards.h"
#include "support/WholeGameTest.h"
#include "ui/level/out_of_moves/ContinueOffer.h"

using Engine::Scenes;
using testing::ElementsAre;

namespace {

using GameFlowTest = WholeGameTest;

// Both ids have to stand at level 5, though only DL5 is in the order. Neither the puzzle before
// level 5 nor a loss may put another level in place of the one asked for.
TEST_F(GameFlowTest, TheGameBeginsInTheLevelThatWasAskedFor) {
  SetRemote("LevelOrder", "DL1,DL2,DL3,DL4,DL5");  // DL9 is in no order
  SetRemote("ConnectLevelActive", "true");         // there is a puzzle before level 5
  for (const auto& [id, number] : {std::pair<std::string, int>{"DL5", 5}, {"DL9", 5}}) {
    SCOPED_TRACE(id);
    Kill();
    GameStartUp::FirstLevelId = id;
    Scenes::Load(Scenes::Loading);
    ASSERT_TRUE(WaitForTurn());
    EXPECT_EQ(LevelManager::Instance()->CurrentLevel()->id, id);
    EXPECT_EQ(GlobalSaveData::Level(), number);
    Game().OnLevelFailed(true);
    ASSERT_TRUE(WaitFor("GameFailPanel"));
    Do("tap GameFailPanel/confirm");
    ASSERT_TRUE(WaitForTurn());
    EXPECT_EQ(LevelManager::Instance()->CurrentLevel()->id, id) << "is tried again";
    Do("debug win");
    ASSERT_TRUE(WaitFor("GameSuccessPanel"));
    Do("tap GameSuccessPanel/continue");
    ASSERT_TRUE(WaitFor(GameState::Menu));
    EXPECT_EQ(GlobalSaveData::Level(), number + 1);
  }
  Kill();
  // An unknown id must not keep the game from beginning; it leaves exactly one error, which names
  // it.
  GameStartUp::FirstLevelId = "nowhere";
  ASSERT_TRUE(Begin());
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("nowhere")));
}

// The first values are saved explicitly. The later changes are followed by no save call, so the
// game has to store them by itself within the 0.1 seconds before the Kill.
TEST_F(GameFlowTest, WhatChangesWithoutThePlayerSurvivesAKill) {
  using Pins = TeamProgressiveEventSaveData;
  ASSERT_TRUE(Begin());
  Pins::AutoPoppedEventID = "old";
  Pins::AutoJoinPopupShowCountForCurrentEventID = 1;
  AdSaveData::LastMoveAdWatchTime = Time::Utc() + std::chrono::hours(48);
  SaveManager::SaveAll();

  Pins::StartCounting("new");
  ContinueOffer::HasAdLeft();  // sees that the clock was ahead
  Signals::Get<RequestShowTeamUnlockedPopup>().Dispatch();
  // Read before another frame runs, because the corrected time is later compared with it exactly.
  const DateTime now = Time::Utc();
  World->Run(0.1);
  Kill();
  ASSERT_TRUE(Begin());
  EXPECT_EQ(Pins::AutoPoppedEventID, "new");
  EXPECT_EQ(Pins::AutoJoinPopupShowCountForCurrentEventID, 0);
  EXPECT_EQ(AdSaveData::LastMoveAdWatchTime, now);
  EXPECT_TRUE(TutorialSaveData::IsTeamTutorialShown());
}

TEST_F(GameFlowTest, AWinPaysRewardsAndCreatesTheNextLevel) {
  std::vector<int> states;
  Scenes::Load(Scenes::Loading);
  ASSERT_TRUE(World->RunUntil([] { return Scenes::IsLoaded(Scenes::Game); }, 10));
  Signals::Get<GameStateChanged>().AddListener(
      this, [&states](GameState, GameState state) { states.push_back(static_cast<int>(state)); });
  ASSERT_TRUE(WaitFor(GameState::Menu));
  World->Run(0.1);
  EXPECT_FALSE(Scenes::IsLoaded(Scenes::Loading));
  EXPECT_EQ(GlobalSaveData::PlayerGold(), 1000);
  EXPECT_EQ(GlobalSaveData::PlayerStar(), 0);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 5);
  EXPECT_GT(GameManager::InstalledBuildNumber(), 0);

  int levelHeard = 0;
  // Reads the level inside the signal: 2 shows that the win was already booked when this listener
  // was called, and 1 would show the level just played.
  Signals::Get<LevelFinished>().AddListener(this, [&levelHeard](bool) { levelHeard = GlobalSaveData::_level; });
  ASSERT_TRUE(StartLevel());
  const std::string first = LevelManager::Instance()->CurrentLevel()->id;
  EXPECT_FALSE(GlobalSaveData::_isGameplayFinished);
  ASSERT_EQ(AutoPlayer(*World).Play(), BoardState::GameSuccess);
  EXPECT_EQ(levelHeard, 2) << "the save data is updated before other listeners run";
  Signals::Get<MenuShownAfterLevelFinished>().Dispatch(true);
  Signals::Get<RequestChangeGameState>().Dispatch(GameState::Menu);
  // The last change is the requested menu, so 2 stands for the menu, which was entered once after
  // the start and once after the win.
  EXPECT_THAT(states, ElementsAre(1, 2, 3, 2));

  const int gold = GlobalSaveData::PlayerGold();
  EXPECT_GT(gold, 1000);
  EXPECT_EQ(GlobalSaveData::PlayerStar(), 1);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 5);
  EXPECT_NE(LevelManager::Instance()->CurrentLevel()->id, first);
  World->Run(1);
  Kill();
  ASSERT_TRUE(Begin());
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold);
  EXPECT_EQ(GlobalSaveData::Level(), 2);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 5);
  ASSERT_TRUE(StartLevel());
}

// Each of these pairs would take too long for one frame.
TEST_F(GameFlowTest, TheLongStepsOfTheStartAndTheWayHomeHaveFramesOfTheirOwn) {
  // The signals note the frame they came in, and 0 means not yet. The comparisons are strict, so
  // two steps in the same frame fail.
  std::int64_t configured = 0, created = 0, shown = 0;
  Scenes::Load(Scenes::Loading);
  ASSERT_TRUE(World->RunUntil([] { return Scenes::IsLoaded(Scenes::Game); }, 10));
  MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, [&] { configured = Time::Frame(); });
  Signals::Get<LevelCreated>().AddListener(this, [&] { created = Time::Frame(); });
  Signals::Get<GameStateChanged>().AddListener(this, [&](GameState, GameState state) {
    if (state == GameState::Menu) shown = Time::Frame();
  });
  ASSERT_TRUE(WaitFor(GameState::Menu));
  // Without this check a signal that never came would pass the next line, as 0 is less than any
  // later frame.
  EXPECT_GT(configured, 0);
  EXPECT_LT(configured, created);

  ASSERT_TRUE(StartLevel());
  ASSERT_EQ(AutoPlayer(*World).Play(), BoardState::GameSuccess);
  ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  Do("tap GameSuccessPanel/continue");
  ASSERT_TRUE(WaitFor(GameState::Menu));
  // Both numbers were overwritten on the way home, so this compares the creation of the next level
  // with the return to the menu, not the steps of the start.
  EXPECT_LT(created, shown);
}

// Lives go from 5 to 4 by a loss, to 3 by quitting, and to 2 by a kill in the middle of a level.
// Quitting sends two signals, the confirmation and the one of the fail panel, but may cost only
// one life.
TEST_F(GameFlowTest, ALostOrAbandonedLevelCostsOneLife) {
  ASSERT_TRUE(Begin());
  ASSERT_TRUE(StartLevel());
  GlobalSaveData::_winStreakCount = 3;
  Signals::Get<UI::Panels::Board::LoseProgressQuitSignal>().Dispatch();
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::FinishFail);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 4);
  EXPECT_EQ(PlayerHealthManager::RemainingTime(), 1800);
  EXPECT_EQ(GlobalSaveData::_winStreakCount, 0);
  ASSERT_TRUE(StartLevel()) << "the player tries again";
  Signals::Get<UI::Popups::QuitConfirmSignal>().Dispatch();
  Signals::Get<UI::Panels::Board::FailPanelQuitSignal>().Dispatch();
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 3);

  ASSERT_TRUE(StartLevel());
  World->Run(1);
  // The first start charges for the interrupted level. The second one finds no level running and
  // has to leave the 2 lives alone.
  for (int start = 0; start < 2; ++start) {
    Kill();
    ASSERT_TRUE(Begin());
    EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 2) << "start " << start;
    World->Run(1);
  }

  PlayerHealthSaveData::SetPlayerHealth(0);
  EXPECT_FALSE(Game().CanStartGamePlay());
  Signals::Get<RequestUnlimitedHealthBoost>().Dispatch(30, std::nullopt, false);
  EXPECT_EQ(TakeErrors().size(), 1u) << "without a reason";
  PlayerHealthSaveData::SetPlayerHealth(1);
  ASSERT_TRUE(StartLevel());
  // The boost was requested above, so this loss takes nothing and the single life stays.
  Game().OnLevelFailed(false);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 1);
}

// Two losses and a kill leave the level as it is, and the third loss eases it. If the kill
// counted, the level would already be eased after the restart. The easing then has to outlast
// another kill and the start of the level.
TEST_F(GameFlowTest, LossesInARowEaseAHardLevelUntilItIsWon) {
  ASSERT_TRUE(Begin());
  const auto isEased = [] { return LevelManager::Instance()->CurrentLevel()->IsLoseProtectionActivated(); };
  GlobalSaveData::_level = 24;
  LevelManager::Instance()->CreateLevel();
  Game().OnLevelFailed(false);
  ASSERT_TRUE(StartLevel());
  Game().OnLevelFailed(true);
  ASSERT_TRUE(StartLevel());
  World->Run(1);
  Kill();
  ASSERT_TRUE(Begin());
  EXPECT_FALSE(isEased()) << "a killed game costs a life, but is no loss";
  ASSERT_TRUE(StartLevel());
  Game().OnLevelFailed(false);
  EXPECT_TRUE(isEased()) << "the player tries again at once";
  World->Run(1);
  Kill();
  ASSERT_TRUE(Begin());
  EXPECT_TRUE(isEased()) << "the player comes back later";
  ASSERT_TRUE(StartLevel());
  EXPECT_TRUE(isEased());
  Do("debug win");
  ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  // Goes back to the same level number, so that only the win can explain why the level is no
  // longer eased.
  GlobalSaveData::_level = 24;
  LevelManager::Instance()->CreateLevel();
  EXPECT_FALSE(isEased());
}

TEST_F(GameFlowTest, ALevelKilledWithFullLivesCostsALifeForAWholeCooldown) {
  ASSERT_TRUE(Begin());
  // Two hours are four cooldowns of 1800 seconds. If this old time still counted once a life is
  // gone, the life would be back at once; the cooldown has to begin with the loss.
  PlayerHealthSaveData::PlayerHealthLastGained = TimeManager::GetSystemTime() - std::chrono::hours(2);
  SaveManager::SaveClass<PlayerHealthSaveData>();
  ASSERT_TRUE(StartLevel());
  World->Run(1);
  Kill();
  ASSERT_TRUE(Begin());
  World->Run(2);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 4);
  EXPECT_NEAR(PlayerHealthManager::RemainingTime(), 1800, 60);
}

TEST_F(GameFlowTest, LivesComeBackForTheTimeAwayWhateverTheClockShows) {
  using std::chrono::hours, std::chrono::minutes;
  // An hour and the extra minute hold two cooldowns of 30 minutes, so 1 life becomes 3. The
  // flights move local time by 26 hours in either direction and must not change that. In the first
  // case one life is lost to the interrupted level, but 48 hours fill the lives up to 5. A clock
  // that was set back by ten days gives nothing.
  const struct {
    const char* Name;
    int Lives;
    bool IsInLevel;
    hours Away, ZoneBefore, ZoneAfter;
    int Expected;
  } cases[] = {{"a level was interrupted", 4, true, hours(48), {}, {}, 5},
               {"a flight to the west", 1, false, hours(1), hours(14), hours(-12), 3},
               {"a flight to the east", 1, false, hours(1), hours(-12), hours(14), 3},
               {"the clock was ahead", 1, false, hours(-240), {}, {}, 1}};
  const DateTime start = Time::Utc();
  const auto beginAt = [this](DateTime utc, hours zone) {
    Kill();
    // The clock is set between the Kill and the start, so the game meets the new time and zone
    // only when it begins.
    Time::UseSteppedClock(utc, zone);
    return Begin();
  };
  for (const auto& each : cases) {
    SCOPED_TRACE(each.Name);
    ASSERT_TRUE(beginAt(start, each.ZoneBefore));
    PlayerHealthSaveData::SetPlayerHealth(each.Lives);
    PlayerHealthSaveData::PlayerHealthLastGained = Time::Utc();
    SaveManager::SaveAll();
    if (each.IsInLevel) ASSERT_TRUE(StartLevel());
    World->Run(1);
    ASSERT_TRUE(beginAt(Time::Utc() + each.Away + minutes(1), each.ZoneAfter));
    World->Run(2);
    EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), each.Expected);
    // With the clock set back 240 hours, a plain difference would ask the player to wait about
    // 864,000 seconds.
    EXPECT_LE(PlayerHealthManager::RemainingTime(), 1800);
  }
}

TEST_F(GameFlowTest, WithoutItsSavesTheGameExplainsWhyAndDoesNotBegin) {
  ASSERT_TRUE(Begin());
  GlobalSaveData::_playerGold = 777;
  SaveManager::SaveAll();
  const std::string key = Engine::Files::Read("saves.key").value();
  const auto loseKey = [] {
    // Both files go, so that no copy of the key is left on the device.
    for (const char* file : {"saves.key", "saves.key.copy"}) Engine::Files::Delete(file);
  };
  const auto expectAlert = [this] {
    World->Run(5);
    EXPECT_EQ(GameManager::Instance(), nullptr);
    ASSERT_TRUE(Engine::Alert::Current().Shown());
    EXPECT_THAT(Engine::Alert::Current().Shown()->text, testing::HasSubstr("saves.key"));
  };
  Kill();
  loseKey();
  // Needed for the taps on the alert, and fetched again after the next Kill.
  World->Get<Engine::DeviceOverlay>();
  Scenes::Load(Scenes::Loading);
  expectAlert();
  Do("tap choice1");  // nothing is mended yet
  expectAlert();
  // With the key back, the same choice that failed before leads to the menu and to the 777 gold.
  Engine::Files::Write("saves.key", key);
  Do("tap choice1");
  ASSERT_TRUE(WaitFor(GameState::Menu));
  EXPECT_EQ(GlobalSaveData::_playerGold, 777);

  Kill();
  loseKey();
  World->Get<Engine::DeviceOverlay>();
  Scenes::Load(Scenes::Loading);
  expectAlert();
  // This choice gives up the old game: the gold is no longer 777, but the database is kept in a
  // folder of its own and not deleted.
  Do("tap choice3");
  ASSERT_TRUE(WaitFor(GameState::Menu));
  EXPECT_NE(GlobalSaveData::_playerGold, 777);
  EXPECT_THAT(Engine::Files::List("unreadable-1"), testing::Contains("saves.db"));
  EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("cannot be opened")));
}

TEST_F(GameFlowTest, ReplacingTheLevelLeavesTheMenusDelayedCalls) {
  ASSERT_TRUE(Begin());
  bool isCalled = false;
  Game::Common::Utils::DelayedCall(0.1f, {this, [&isCalled] { isCalled = true; }});
  // The call belongs to this test and not to the level, so the reset has to spare it; 0.2 seconds
  // are enough for its delay of 0.1.
  GameManager::Instance()->ResetAllInGameActions();
  World->Run(0.2);
  EXPECT_TRUE(isCalled);
}

TEST_F(GameFlowTest, AFailingStartUpStepDoesNotSkipTheOthers) {
  Scenes::Load(Scenes::Loading);
  ASSERT_TRUE(World->RunUntil([] { return Scenes::IsLoaded(Scenes::Game); }, 10));
  // Added after the game scene is loaded and before the menu appears, so the exception falls into
  // the start. It has to end as one error, with the menu reached and a level playable.
  Signals::Get<PlayerGoldChanged>().AddListener(this, [](bool) { throw std::runtime_error("no purse"); });
  ASSERT_TRUE(WaitFor(GameState::Menu));
  EXPECT_THAT(TakeErrors(), ElementsAre("Exception before forceUpdate check : no purse"));
  EXPECT_TRUE(StartLevel());
}

TEST_F(GameFlowTest, DataOfOldBuildsIsMigratedOnce) {
  ASSERT_TRUE(Begin());
  EXPECT_FALSE(GlobalSaveData::OldIAPPaymentsChecked) << "a new player needs no migration";
  // Without the present key and with the old one the save looks like that of build 495.
  Engine::Preferences::Delete(InstalledBuild::Key);
  Engine::Preferences::SetInt("Knotwell_InstalledBuildNumber", 495);
  GlobalSaveData::_level = 100;
  IAPManagerSaveData::SavedBundles = {{"small", {"small", true, 2}}, {"never", {"never", true, 0}}};
  SaveManager::SaveClass<GlobalSaveData>();
  SaveManager::SaveClass<IAPManagerSaveData>();
  // The bundle that was never bought is dropped, and the other keeps its count of 2. A migration
  // that ran again at the second start could turn it into 4.
  for (int start = 0; start < 2; ++start) {
    World->Run(1);
    Kill();
    ASSERT_TRUE(Begin());
    ASSERT_EQ(IAPManagerSave::SoldItems.size(), 1u);
    EXPECT_EQ(IAPManagerSave::SoldItems.at("small").PurchasedCount, 2);
    EXPECT_EQ(MilestoneRewardsSaveData::LastWonMilestoneReward, 2);
  }
}

TEST_F(GameFlowTest, SaveDataThatArrivesDuringASceneReloadIsReadByAnother) {
  ASSERT_TRUE(Begin());
  // The second Begin comes while the first reload is under way. It must not be swallowed, so the
  // game manager has to vanish and return twice.
  for (int i = 0; i < 2; ++i) Engine::Loop::Of<SceneReload>().Begin();
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(World->RunUntil([] { return !GameManager::Instance(); }, 30)) << i;
    ASSERT_TRUE(World->RunUntil([] { return static_cast<bool>(GameManager::Instance()); }, 30));
  }
}

TEST_F(GameFlowTest, FiftySceneReloadsLeakNothing) {
  World->Get<Engine::Sounds>().isSilent = true;  // music is streamed in real time, so its buffers come and go
  ASSERT_TRUE(Begin());
  SceneReload& reload = Engine::Loop::Of<SceneReload>();
  Traces before;
  // Rounds 0 to 50 are 51, and the traces are taken in round 5, so 45 rounds are compared. Objects
  // and listeners must match exactly, while the bytes may grow by about 2,200 a round.
  for (int round = 0; round <= 50; ++round) {
    ASSERT_TRUE(StartLevel());
    reload.Begin();
    EXPECT_TRUE(IsOpen("HintLoadingWindow"));
    ASSERT_TRUE(World->RunUntil([&reload] { return !reload.IsRunning(); }, 200));
    ASSERT_EQ(GameStatus::CurrentGameState, GameState::Menu);
    World->Run(0.1);
    Engine::Drawing::Current().Collect();         // as a window would
    if (round == 5) before = Traces::Of(*World);  // one-time allocations have happened by now
  }
  const Traces after = Traces::Of(*World);
  EXPECT_EQ(after.Objects, before.Objects);
  EXPECT_EQ(after.Listeners, before.Listeners);
  EXPECT_LT(after.Bytes, before.Bytes + 100'000);
  // Each reload interrupted a started level, and none of them may be charged as an abandoned one.
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 5);
  EXPECT_FALSE(GameStatus::IsReloadDestroy);
}

}  // namespace
