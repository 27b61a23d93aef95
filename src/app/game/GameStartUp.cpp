/*
 * Prepares the game with three tables of steps, run in order through one wrapper that catches
 * standard exceptions. The first table applies remote values, gives a new player the initial
 * balances and moves the player to a requested first level. The second loads the levels, settles a
 * level that was cut off and creates the current one, and the third acts once the menu state is
 * reached. The requested level id is shared between steps: one checks it and may clear it, a later
 * one consumes it. A forced update ends the sequence before the third table.
 */
#include "app/game/GameStartUp.h"

#include "analytics/TallymetricEventHelper.h"
#include "analytics/service/SessionHelper.h"
#include "app/game/GameManager.h"
#include "app/game/LevelFlow.h"
#include "app/game/OldPlayers.h"
#include "board/connect_items/ConnectItemsGameModeController.h"
#include "board/connect_items/ConnectItemsGameModeSaveData.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "engine/base/Text.h"
#include "engine/device/Application.h"
#include "engine/device/DeviceFacts.h"
#include "events/framework/EventSystemController.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/progressive/ProgressiveEventManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/Constants.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/managers/DynamicSettings.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/MetaSceneRemoteSettings.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/teams/TeamManager.h"
#include "ui/menu/news/NewsController.h"
#include "ui/menu/rate_us/RateUsController.h"

using Brivanta::Utility::GenericUtilities::DynamicSettings;

namespace {

// The reason given for a new player's initial gold, stars and lives.
const DiffInfo SignUp{DiffReason::sign_up, DiffReasonAction::initialize};

// A balance of -1 marks a player who has not been given any gold yet. It becomes 0 before the
// increase, so that an initial amount of 100 gives 100 and not 99. A player who has spent
// everything stands at 0, not -1, and gets nothing again.
void GiveFirstGold() {
  if (GlobalSaveData::_playerGold != -1) return;
  GlobalSaveData::_playerGold = 0;
  GlobalSaveData::IncreaseGold(RemoteConfigs::InitialGoldAmount, SignUp, true);
}

// Works like GiveFirstGold, with the same -1 as the mark of a new player.
void GiveFirstStars() {
  if (GlobalSaveData::_playerStar != -1) return;
  GlobalSaveData::_playerStar = 0;
  GlobalSaveData::IncreaseStar(MetaSceneRemoteSettings::MetaCurrencyStartingBalance, SignUp, true);
}

// Raises the lives from 0 to the configured maximum, but only while the count is still -1. A
// player who has lost all lives has 0 and is not refilled here.
void GiveFirstLives() {
  if (PlayerHealthSaveData::_playerHealth != -1) return;
  PlayerHealthSaveData::SetPlayerHealth(0);
  PlayerHealthSaveData::IncreasePlayerHealth(PlayerHealthRemoteConfigs::GetMaxPlayerHealth(), SignUp, true);
}

// A level that is in no order takes the place of the last one, so that it comes again after a loss.
void MoveToFirstLevel() {
  std::string& id = GameStartUp::FirstLevelId;
  if (id.empty()) return;
  LevelManager& levels = *LevelManager::Instance();
  levels.LoadLevels();
  // An unknown id is logged and emptied in the same expression, so that EnterFirstLevel later
  // continues as in a normal start.
  if (!levels.HasLevel(id)) return Log::Error("There is no level {}", std::exchange(id, {}));
  if (levels.GetNumberOf(id) == 0) {
    std::string& order = RemoteConfigs::LevelOrder;
    // With the order "a,b,c" and the id "x" this gives "a,b,x". Without a comma rfind returns
    // npos, and npos + 1 wraps to 0, so the whole text is replaced.
    order.replace(order.rfind(',') + 1, std::string::npos, id);
    // Loaded again to take in the changed order, before the number is asked for below.
    levels.LoadLevels();
  }
  GlobalSaveData::SetLevelForDebug(levels.GetNumberOf(id));
  ConnectItemsGameModeSaveData::AddCurrentLevelToPlayedConnectItemsGameModeLevels();  // no puzzle comes before it
}

// Takes the id and empties it in one step, so that a later load of the game scene opens the home
// page and not this level again. Without an id only the tutorial check is made.
void EnterFirstLevel() {
  const std::string id = std::exchange(GameStartUp::FirstLevelId, {});
  if (id.empty()) return TutorialManager::CheckForMetaLandingTutorial();
  LevelManager::Instance()->CreateLevel(id);  // a player in the league has another one
  Signals::Get<LevelStartPlaySignal>().Dispatch(Time::Utc());
}

// Passes on the saved setting first. The permission is requested whether that setting is on or
// off.
void AskForNotifications() {
  auto& notifications = MarketingSDK::NotificationManager();
  notifications.SetIsEnabled(GlobalSaveData::_isNotificationEnabled);
  notifications.RequestPermission();
}

// Uses the component that the game object already has and adds one only if there is none, so that
// running this again does not leave two of them.
void MeasureFrames() {
  Object& game = GameManager::Instance()->GetObject();
  DynamicSettings* settings = game.Get<DynamicSettings>();
  (settings ? *settings : game.Add<DynamicSettings>()).Initialize(RemoteConfigs::PerformanceMinFPS, 0);
}

using Step = void (*)();

// Run by Begin, from top to bottom. The lambdas capture nothing, so they convert to plain function
// pointers and the table can be constexpr.
constexpr Step WithRemoteConfig[] = {
    [] { Engine::Application::Current().TargetFrameRate = RemoteConfigs::TargetFrameRate; },
    [] { SessionHelper::Current().CountFirstSession(); },
    GiveFirstGold,
    GiveFirstStars,
    GiveFirstLives,
    MoveToFirstLevel,
    TutorialSaveData::MarkPassedPropellerTutorial,
    TutorialSaveData::MarkPassedSuperPowerTutorials,
    MetaSceneLandingConfiguration::InitWithConfiguration,
    Game::Common::Constants::InitWithConfiguration,
    PropellerConfiguration::InitWithConfiguration,
    [] { MarketingSDK::RemoteConfig().SetLoadingCompleted(); },
    EventSystemRemoteConfigs::InitializePriorities,
    ProgressiveEventManager::ConfigureEvents,
    TeamManager::CheckForUnlock,
    MicroDelayedCall::Initialize,
    RateUsController::Initialize,
};

// Run by Run before the state changes to the menu. Loading the levels comes first, because
// creating the current level further down needs them.
constexpr Step BeforeMenu[] = {
    [] { LevelManager::Instance()->LoadLevels(); },
    OldPlayers::CheckIAPPaymentsForOldUsers,
    OldPlayers::CheckMilestoneRewardsForOldUsers,
    LevelFlow::TakeActionIfGameIsClosedOrCrashedOnGameplay,  // before the level is chosen, which depends on the streaks
    AskForNotifications,
    MeasureFrames,
    [] { LevelManager::Instance()->CreateLevel(); },
    EndlessLeagueManager::Initialize,
    PropellerSpawnController::Initialize,
    [] {
      // The instance can be null, and the step then does nothing.
      if (const Ref<ParticleManager>& particles = ParticleManager::Instance()) particles->Initialize();
    },
    [] { BoardManager::Instance()->InitializeAfterRemote(); },
    ConnectItemsGameModeController::Initialize,
    GlobalSaveData::CheckForBoosterUnlocking,
    SuperPowerSaveData::CheckForSuperPowerTypeUnlocking,
    [] { GameManager::VibrationSettingChanged(GlobalSaveData::_isVibrationEnabled); },
    NewsController::CollectAnnouncements,
    TallymetricEventHelper::Initialize,
    TallymetricEventHelper::UpdateUserDataEndlessLeagueInfo,
};

// Run after the change to the menu, and only if no update is forced.
constexpr Step InMenu[] = {
    EnterFirstLevel,
    EventSystemController::Initialize,
    // After the events, whose automatic popups then wait until this one is closed.
    TutorialManager::AnnounceMissedSuperPower,
};

// Stops exceptions derived from std::exception, so that the loop goes on with the next step.
// Anything else that is thrown would leave the loop.
void Do(Step step) {
  try {
    step();
  } catch (const std::exception& error) {
    Log::Error("Exception before forceUpdate check : {}", error.what());
  }
}

// The manager for which the first half has been started. Run compares it with its own, so a
// different manager gets both halves.
Ref<GameManager> begun;

}  // namespace

// Remembers the manager before the steps run, so that Run does not repeat them even if some of
// them failed.
void GameStartUp::Begin(GameManager& game) {
  begun = game;
  game.ChangeGameState(GameState::Loading);
  for (const Step step : WithRemoteConfig) Do(step);
}

void GameStartUp::Run(GameManager& game) {
  if (begun.Get() != &game) Begin(game);
  for (const Step step : BeforeMenu) Do(step);
  // Guarded, because an exception here would otherwise skip the update check and everything after
  // it.
  Engine::Guarded([&] { game.ChangeGameState(GameState::Menu); });
  Do(MetaSceneManager::CheckForInitializeAfterLoad);
  // Nothing may open over this, and a new player would be in the first level at once. Without a server, the version is
  // one that an earlier server has asked for.
  if (!BackendServers::All().empty() &&
      Engine::ParseVersion(RemoteConfigs::MinimumVersion) > Engine::ParseVersion(Engine::DeviceFacts::Version))
    return Signals::Get<RequestShowForceUpdateNeeded>().Dispatch();
  // A forced update has already returned above, so neither these steps nor the two calls after
  // them run in that case.
  for (const Step step : InMenu) Do(step);
  MarketingSDK::BackendServiceManager().GetUserDataRequestWithAllKeys();
  GameManager::CheckMaxHealth();
}
