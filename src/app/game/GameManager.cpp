/*
 * Connects the levels, the player's saved values and the backend by listening to their signals.
 * The singleton instance registers its listeners when it is created, and the end of loading
 * triggers GameStartUp once. From then on StartGameplay, the handlers for wins, losses and quits,
 * and ChangeGameState move the game between menu and level. Backend data can arrive during a
 * level, so a new level number is put off until the player has left it. When the instance is
 * destroyed, it removes all signals and resets the static state.
 */
#include "app/game/GameManager.h"

#include "analytics/PlayerValueSystem.h"
#include "analytics/TallymetricEventHelper.h"
#include "app/game/GameStartUp.h"
#include "app/game/LevelFlow.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/managers/OtherDevices.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/audio/AudioOptions.h"
#include "guidance/haptics/HapticManager.h"
#include "guidance/tutorials/TutorialManager.h"
#include "meta/rewards/DoubleRewardsSaveData.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "player/OwnedBalance.h"
#include "player/SuperPowerSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/util/UserUtils.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "ui/menu/news/NewsController.h"

ENGINE_COMPONENT(GameManager);

void GameManager::OnCreated() {
  Singleton::OnCreated();
  // A second copy of the component must stop here, or each signal would be handled twice.
  if (!IsInstance()) return;
  CurrentGameState = GameState::None;
  PlayerValueSystem::SetSkanPlayerValueCalculation(&GetSkanPlayerValue);
  TallymetricEventHelper::Initialize();
  ListenToLevels();
  ListenToRequests();
  Signals::Get<LoadingFinished>().AddListener(this, &GameManager::InitializeAfterLoading);
  Signals::Get<OnLevelChangedByBackend>().AddListener(this, &GameManager::OnLevelReplaced);
  MarketingSDK::BackendServiceManager().OnUserDataUpdated.Add(this, &GameManager::OnUserDataUpdated);
  MarketingSDK::BackendServiceManager().OnBalancesNeeded.Add(this, &OwnedBalance::AddAll);
  MarketingSDK::NotificationManager().OnPermissionChanged.Add(this, [](UserUtils::PermissionStatus status) {
    // Any status other than Authorized is reported as a rejection.
    const bool isAllowed = status == UserUtils::PermissionStatus::Authorized;
    TallymetricEventHelper::SendNotificationConsentEvent(isAllowed ? ConsentResult::accept : ConsentResult::reject,
                                                         GameScreenNames::SignUp);
  });
}

void GameManager::ListenToLevels() {
  Signals::Get<LevelFinished>().AddListener(this, [](bool isSuccess) {
    if (isSuccess)
      LevelFlow::Won();
    else
      LevelFlow::Over();
  });
  Signals::Get<MenuShownAfterLevelFinished>().AddListener(this, &GameManager::OnMenuShownAfterLevelFinished);
  Signals::Get<RequestChangeGameState>().AddListener(this, &GameManager::ChangeGameState);
  // Leaving through this panel is passed on as an ordinary loss, while the confirmed quit below
  // tells LevelFlow that the player gave up.
  Signals::Get<UI::Panels::Board::LoseProgressQuitSignal>().AddListener(this, [this] { OnLevelFailed(false); });
  Signals::Get<UI::Popups::QuitConfirmSignal>().AddListener(this, [this] {
    Signals::Get<RequestSendIAPInfoUpdateForOffers>().Dispatch();
    OnLevelFailed(true);
  });
  // Leads straight to the menu and does not go through LevelFlow::Lost.
  Signals::Get<UI::Panels::Board::FailPanelQuitSignal>().AddListener(this, &GameManager::OnLevelFullQuit);
}

void GameManager::ListenToRequests() {
  using Diff = std::optional<DiffInfo>;
  // Returns a reference, so that changes reach the saved booster itself. It captures nothing,
  // which lets the listeners keep copies of it after this method has ended. Any type other than
  // Rocket and Bomb is taken for the colour blaster.
  const auto boosterOf = [](BoosterType type) -> BoosterData& {
    return type == BoosterType::Rocket ? GlobalSaveData::RocketBooster
           : type == BoosterType::Bomb ? GlobalSaveData::BombBooster
                                       : GlobalSaveData::ColorBlasterBooster;
  };
  Signals::Get<RequestSpendGold>().AddListener(this, &GlobalSaveData::DecreaseGold);
  Signals::Get<RequestCollectGold>().AddListener(this, &GlobalSaveData::IncreaseGold);
  Signals::Get<RequestSpendStar>().AddListener(this, &GlobalSaveData::DecreaseStar);
  Signals::Get<RequestCollectStar>().AddListener(this, &GlobalSaveData::IncreaseStar);
  Signals::Get<RequestIncreaseBoosterCount>().AddListener(
      this, [boosterOf](BoosterType type, int amount, const Diff& diffInfo, bool shouldSendSync) {
        boosterOf(type).IncreaseBoosterCount(amount, diffInfo, shouldSendSync);
      });
  Signals::Get<RequestTimedBooster>().AddListener(
      this, [boosterOf](BoosterType type, int minutes, const Diff& diffInfo, bool shouldSendSync) {
        boosterOf(type).AddUnlimitedTime(minutes, diffInfo, shouldSendSync);
      });
  Signals::Get<RequestTimedBoosterReset>().AddListener(
      this, [boosterOf](BoosterType type) { boosterOf(type).ResetUnlimitedTime(); });
  Signals::Get<RequestIncreaseSuperPowerCount>().AddListener(this, &SuperPowerSaveData::IncreaseSuperPowerCount);
  Signals::Get<RequestCheckMaxHealth>().AddListener(this, [](DiffReasonAction action) {
    // With 7 lives and a maximum of 5, the excess of 2 is taken away. At or below the maximum
    // nothing happens.
    const int excess = PlayerHealthSaveData::_playerHealth - PlayerHealthRemoteConfigs::GetMaxPlayerHealth();
    if (excess > 0)
      PlayerHealthSaveData::DecreasePlayerHealth(excess, DiffInfo{DiffReason::health_correction, action}, true);
  });
}

// Several listeners of LoadingFinished call this; only the first call counts.
void GameManager::InitializeAfterLoading() {
  // The flag is set before the start-up runs, so a call that arrives in the middle of it does
  // nothing either.
  if (!std::exchange(_hasBegun, true)) GameStartUp::Run(*this);
}

void GameManager::ChangeGameState(GameState newGameState) {
  // The new state is stored before the signal goes out, so listeners that read CurrentGameState
  // already see it.
  const GameState old = std::exchange(CurrentGameState, newGameState);
  Signals::Get<GameStateChanged>().Dispatch(old, newGameState);
  // Makes up for a level update that OnUserDataUpdated held back. During a level the flag is not
  // touched; after it, the same step reads and clears it, so the data is requested once.
  if (!IsInLevel() && std::exchange(_isLevelOutdated, false))
    MarketingSDK::BackendServiceManager().GetUserDataRequestWithAllKeys();
}

bool GameManager::CanStartGamePlay(DateTime tapTime) const {
  // The moment of the tap decides, not the present one, so unlimited lives that run out between
  // the tap and the start still count. StartGameplay must be given the same time to come to the
  // same answer.
  return tapTime < PlayerHealthSaveData::UnlimitedHealthDateTime() || PlayerHealthSaveData::_playerHealth >= 1;
}

void GameManager::StartGameplay(const std::string& levelId, bool isRetry, DateTime tapTime) {
  PlayerHealthSaveData::SetIsGameplayStartedWithUnlimitedHealth(tapTime <
                                                                PlayerHealthSaveData::UnlimitedHealthDateTime());
  // Whether a booster is free is settled by the time of the tap as well, and stored with the
  // booster for this level.
  for (BoosterData* booster : GlobalSaveData::Boosters())
    booster->isUnlimitedInLevel = tapTime < booster->UnlimitedUntil();
  MenuRewardsManager::ResetSpeedUp();  // The board is built before the state changes, and expects normal time.
  LevelFlow::Start(levelId, isRetry);
  ChangeGameState(GameState::Gameplay);
  TallymetricEventHelper::SendLevelEvent(ProgressType::Start);
}

void GameManager::OnLevelFailed(bool isPlayerQuitted) {
  // A connect level skips the failed state and returns to the menu at once. The level has to be
  // created here, because OnMenuShownAfterLevelFinished leaves that out after a loss.
  if (LevelFlow::IsConnectLevel()) {
    LevelManager::Instance()->CreateLevel();
    return OnLevelFullQuit();
  }
  LevelFlow::Lost(isPlayerQuitted);
  ChangeGameState(GameState::FinishFail);
}

void GameManager::OnLevelFullQuit() {
  // Listeners of this signal still find the old game state, since the change to the menu follows.
  Signals::Get<MenuShownAfterLevelFinished>().Dispatch(false);
  ChangeGameState(GameState::Menu);
}

// After a loss the next level has already been created.
void GameManager::OnMenuShownAfterLevelFinished(bool isSuccess) {
  if (!isSuccess) return;
  LevelManager::Instance()->CreateLevel();
  BoardManager::Instance()->ResetColumnManagers();
}

void GameManager::OnLevelReplaced() {
  if (CurrentGameState == GameState::None || CurrentGameState == GameState::Loading) return;  // no level exists yet
  // Callbacks and effects of the old level have to end before CreateLevel replaces what they work
  // on.
  ResetAllInGameActions();
  LevelManager::Instance()->CreateLevel();
}

// Only what changed on the backend is taken over: the other values may be older than the game's.
void GameManager::OnUserDataUpdated(const std::vector<std::string>& changedKeys) {
  const auto* allUserData = MarketingSDK::BackendServiceManager().UserDataDictionary();
  if (!allUserData) return;
  // A reduced copy with the changed keys only. A reported key that the full data does not contain
  // is skipped.
  BackendServiceManager::UserData userData;
  for (const std::string& key : changedKeys)
    if (const auto found = allUserData->find(key); found != allUserData->end()) userData.insert(*found);
  // A new level would end the one that is running, so it is fetched again afterwards.
  if (IsInLevel()) _isLevelOutdated |= userData.erase("level") + userData.erase("levelv2") > 0;
  // Gold and lives are read before the updates and again after CheckMaxHealth, which may take
  // lives away. The offers are informed only if one of the two differs in the end.
  const auto owned = [] { return std::pair(GlobalSaveData::_playerGold, PlayerHealthSaveData::_playerHealth); };
  const auto before = owned();
  GlobalSaveData::UpdateUserDataByBackend(userData);
  PlayerHealthSaveData::UpdateUserDataByBackend(userData);
  DoubleRewardsSaveData::UpdateUserDataByBackend(userData);
  CheckMaxHealth();
  if (owned() != before) Signals::Get<RequestSendIAPInfoUpdateForOffers>().Dispatch();
  // Another device may have changed the name meanwhile.
  constexpr double longest = 10;  // seconds
  // A name that was never set is left alone, and one that the service already knows is not sent
  // again.
  if (GlobalSaveData::_usernameSet &&
      !MarketingSDK::BackendServiceManager().IsUsernameKnown(GlobalSaveData::Username()))
    OtherDevices::Await(longest,
                        {this, [] { MarketingSDK::BackendServiceManager().SetUsername(GlobalSaveData::Username()); }});
}

// Lives come back on each of the player's devices, so together they may bring too many. But those of a premium that
// another device has bought arrive before its season does, so the season is fetched first.
void GameManager::CheckMaxHealth() {
  // The order of the conditions matters. The season is fetched only if there are too many lives,
  // and when FetchSeason returns true, no life is taken in this round.
  if (PlayerHealthSaveData::PlayerHealth() > PlayerHealthRemoteConfigs::GetMaxPlayerHealth() &&
      !JourneyPassEventManager::FetchSeason())
    Signals::Get<RequestCheckMaxHealth>().Dispatch(DiffReasonAction::session_check);
}

void GameManager::ResetAllInGameActions() {
  // The sound is muted while the level is taken down, and ApplySoundOption applies the player's
  // own setting at the end.
  const Ref<AudioManager>& audio = AudioManager::Instance();
  if (audio && audio->SoundController) audio->SoundController->ToggleMute(true);
  if (TutorialManager::IsRunning()) TutorialManager::Instance()->ForceQuitTutorial();
  if (BoardManager::Instance()) {
    BoardManager& board = *BoardManager::Instance();
    board.IsSkipActionTaken = true;
    board.PreCreateLevel();
    if (ParticleManager::Instance()) ParticleManager::Instance()->StopEmittingAllParticles();
    // The last callbacks of the level still change its cells.
    MicroDelayedCall::FinishGroupInstantly(LevelManager::LevelUniqueId);
    // On the menu all others are the menu's own, and some of them end an input block.
    if (CurrentGameState == GameState::Gameplay) MicroDelayedCall::KillAll(false);
    // The columns are reset only after the callbacks above have run or been dropped, so that none
    // of them changes the columns afterwards.
    board.ResetColumnManagers();
  }
  ApplySoundOption();
  HapticManager::BlockEmphasisHaptic();
}

// Does nothing outside gameplay. An open link is cancelled before the board is prepared for a new
// level. LevelFinished(false) then sends the old run through LevelFlow::Over, and this has to
// happen before StartGameplay begins the next one.
void GameManager::ResetLevel_TestMethod() {
  if (!Instance() || CurrentGameState != GameState::Gameplay) return;
  if (TutorialManager::IsRunning()) TutorialManager::Instance()->ForceQuitTutorial();
  BoardManager::Instance()->IsSkipActionTaken = true;
  BoardManager::Instance()->CancelLink(false);
  BoardManager::Instance()->PreCreateLevel();
  LevelManager::Instance()->CreateLevel();
  BoardManager::Instance()->ResetColumnManagers();
  Signals::Get<LevelFinished>().Dispatch(false);
  Instance()->StartGameplay();
}

// One of three sources is enough: the user id in the remote list, the advertising id in its own
// list unless tracking is limited, or the flag in the backend data.
bool GameManager::IsUserGrantedAdminFromRemoteOrBackend() {
  // Ids are compared whole, so 12 is not found in "123,45". An empty id is refused first, as it
  // could otherwise match an empty entry of the list.
  const auto isListed = [](const std::string& list, std::string_view id) {
    const std::vector<std::string_view> ids = Engine::Split(list, ',');
    return !id.empty() && std::find(ids.begin(), ids.end(), id) != ids.end();
  };
  bool isAdmin = isListed(RemoteConfigs::AdminUserIds, UserUtils::UserId());
  UserUtils::GetAdvertisingId(Action<std::string, bool>(Instance().Get(), [&](const std::string& id, bool isLimited) {
    isAdmin |= !isLimited && isListed(RemoteConfigs::AdminAdvertisingIds, id);
  }));
  const auto* userData = MarketingSDK::BackendServiceManager().UserDataDictionary();
  if (!userData) return isAdmin;
  // Only "true" and "1" grant the right. Another value or a missing flag leaves the result of the
  // lists as it is.
  const auto flag = userData->find("isAdmin");
  return isAdmin || (flag != userData->end() && (flag->second == "true" || flag->second == "1"));
}

// With a play time of 600, level 10 and 100 gold spent, the value is (600 + 1070 + 164 + 3000) /
// 3, about 1611. The fixed 3000 comes with the first gold spent, so that step alone raises the
// value by 1000.
float GameManager::GetSkanPlayerValue() {
  const auto spent = static_cast<float>(GlobalSaveData::GoldSinkAmount);
  return (PlayerValueSystemSaveData::D0PlayTime + static_cast<float>(GlobalSaveData::LastShownLevel) * 107 +
          spent * 1.64f + (spent > 0 ? 3000.0f : 0.0f)) /
         3;
}

void GameManager::VibrationSettingChanged(bool enabled) { HapticManager::SetEnabled(enabled); }

void GameManager::OnPaused(bool isPaused) {
  // Announcements are collected on the return from a pause, and not before the remote
  // configuration has finished loading.
  if (!isPaused && MarketingSDK::RemoteConfig().IsLoadingCompleted()) NewsController::CollectAnnouncements();
}

void GameManager::OnDestroyed() {
  // Has to be read before Singleton::OnDestroyed, which may give up the instance. A surplus copy
  // must not go on, or it would remove the listeners of the real one.
  const bool wasInstance = IsInstance();
  Singleton::OnDestroyed();
  if (!wasInstance) return;
  // Removes the listeners of all objects, not just those of this one. The static values outlive
  // the objects and are reset separately.
  Signals::RemoveAllSignals();
  StaticReset::RunAll();
}

// The state is static and would otherwise keep its last value after the manager is gone.
// StaticReset::RunAll in OnDestroyed sets it back.
static const StaticReset gameStateReset([] { GameManager::CurrentGameState = GameState::None; });
