// Debug options that change the player's progress and inventory.
#include "app/debug/DebugOptions.h"
#include "board/level/LevelManager.h"
#include "engine/device/DebugOption.h"
#include "events/progressive/ProgressiveEventManager.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "player/OwnedChange.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "social/leaderboards/LeaderboardBackendPlatform.h"
#include "social/network/FacebookConnectionManager.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/floating/MainMenuFloatingButtonController.h"

using Engine::DebugOption;

namespace {

// Well below the int limit of about 2.1 billion, which leaves room for amounts added later.
constexpr int MostOwned = 999'999'999;

// Moves the player to another level. During gameplay the new level starts at once; in the menu it
// is only created, and the play buttons and event buttons are refreshed by hand because the home
// page is already open.
void JumpToLevel(int level) {
  DebugOptions::RequireMenuOrLevel();
  GlobalSaveData::_isPlayingCurrentLevelFirstTime = true;
  GlobalSaveData::SetLevelForDebug(level);
  // Stands after the new level is set and before the early return, so the events are configured
  // for a jump from inside a level too.
  ProgressiveEventManager::ConfigureEvents();  // the player joins when the events are configured
  if (GameStatus::CurrentGameState == GameState::Gameplay) return DebugOptions::StartLevel({});
  LevelManager::Instance()->CreateLevel();
  Signals::Get<RequestArrangeMainMenuPlayButtons>().Dispatch();
  // The event buttons otherwise decide whether to show only when the home page opens.
  for (auto* buttons : UIFrameHelper::UIFrame->GetObject().GetAllInChildren<MainMenuFloatingButtonController>())
    buttons->MainMenuPanelOnUIOpen();
}

// Sets an amount directly: a debug change is neither a purchase nor a reward, so analytics must not count it.
void Set(int& owned, int amount, const char* syncKey) {
  // Only the difference is synced, so this must come before the old amount is overwritten. A
  // negative old amount counts as 0: going from -1 to 5 sends 5, and from 8 to 5 sends -3.
  SyncOwned(syncKey, 1, amount - std::max(owned, 0), {}, true);
  owned = amount;
}

void SetGold(int gold) {
  // Read before Set overwrites the gold. An unchanged amount does not count as an increase.
  const bool isIncrease = gold > GlobalSaveData::_playerGold;
  Set(GlobalSaveData::_playerGold, gold, "coin");
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  Signals::Get<ResetGoldHistory>().Dispatch();
  Signals::Get<PlayerGoldChanged>().Dispatch(isIncrease);
  Signals::Get<ForceUpdateGoldWidgetGoldAmount>().Dispatch();
}

// Keeps the order of SetGold: change the amount, ask for the save, reset the history, then tell
// the listeners and the widget.
void SetStars(int stars) {
  Set(GlobalSaveData::_playerStar, stars, "star");
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  Signals::Get<ResetStarHistory>().Dispatch();
  Signals::Get<PlayerStarChanged>().Dispatch();
  Signals::Get<UpdateStarWidget>().Dispatch();
}

// As with gold and stars, the history is reset first and the widget is told last.
void RefreshLives() {
  Signals::Get<ResetHealthHistory>().Dispatch();
  Signals::Get<RequestHealthUpdate>().Dispatch();
  Signals::Get<UpdateHealthWidget>().Dispatch();
}

void SetLives(int lives) {
  const int most = PlayerHealthRemoteConfigs::GetMaxPlayerHealth();
  // The option's range ends at 99, but the real limit comes from the remote configuration, so it
  // is checked here, before anything is changed.
  if (lives > most) throw std::runtime_error(Format("takes a whole number from 0 to {}", most));
  PlayerHealthSaveData::PlayerHealthLastGained = TimeManager::GetUtcTime();  // or the timer would refill them at once
  // Set has to run while the field still holds the old count, since it syncs the difference
  // between the two.
  Set(PlayerHealthSaveData::_playerHealth, lives, "health");
  PlayerHealthSaveData::SetPlayerHealth(lives);
  RefreshLives();
}

void SetWinStreak(int wins) {
  // Both counters get the same value, though the option reads back only _winStreakCount.
  // ReplayReport sets _boosterWinStreakCount alone.
  GlobalSaveData::_winStreakCount = GlobalSaveData::_boosterWinStreakCount = wins;
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
}

// Grants go the usual way, since they start timers and unlock what they need.
const DiffInfo DebugGrant{};
constexpr int GrantedMinutes = 15, GrantedCount = 5;

// The signal is a template argument, so one function serves both the unlimited lives and the
// double rewards. A signal used here must accept the minutes, the grant and the flag.
template <class Signal>
void GrantMinutes() {
  Signals::Get<Signal>().Dispatch(GrantedMinutes, DebugGrant, false);
}

// One press sends three requests for 5 boosters each, 15 in all.
void GrantBoosters() {
  for (const BoosterType type : {BoosterType::Rocket, BoosterType::Bomb, BoosterType::ColorBlaster})
    Signals::Get<RequestIncreaseBoosterCount>().Dispatch(type, GrantedCount, DebugGrant, false);
}

// Works like GrantBoosters, with 5 of each of the three super powers.
void GrantSuperPowers() {
  for (const auto type : {SuperPowerType::TileBreaker, SuperPowerType::RowBreaker, SuperPowerType::ColumnBreaker})
    Signals::Get<RequestIncreaseSuperPowerCount>().Dispatch(type, GrantedCount, DebugGrant, false);
}

// Also tells the backend, unlike a log-out.
void UnlinkSocialAccount() {
  // Without a user an empty id is passed on, and the call is still made.
  const auto user = MarketingSDK::Authentication().User();
  // The leaderboard update and the log-out wait for the callback, and they run whatever value it
  // receives.
  LeaderboardBackendPlatform::DisconnectFacebookToBackend(user ? user->id : "", [](bool) {
    Signals::Get<UpdateFacebookRelatedLeaderboards>().Dispatch(false);
    FacebookConnectionManager::Logout();
  });
}

// Turns a signal without arguments into a plain function that a button can take.
template <class Signal>
void Dispatch() {
  Signals::Get<Signal>().Dispatch();
}

// The setters check no lower limit themselves, and only SetLives checks an upper one, so the
// ranges given here matter to them.
const DebugOption playerOptions[] = {
    DebugOption::Number("Player", "level", 1, 100'000, GlobalSaveData::Level, JumpToLevel),
    DebugOption::Number("Player", "gold", 0, MostOwned, GlobalSaveData::PlayerGold, SetGold, 1000),
    DebugOption::Number("Player", "stars", 0, MostOwned, GlobalSaveData::PlayerStar, SetStars),
    DebugOption::Number("Player", "lives", 0, 99, PlayerHealthSaveData::PlayerHealth, SetLives),
    DebugOption::Number(
        "Player", "win-streak", 0, 9999, [] { return GlobalSaveData::_winStreakCount; }, SetWinStreak),
    DebugOption::Button("Player", "add-boosters", GrantBoosters),
    DebugOption::Button("Player", "add-super-powers", GrantSuperPowers),
    DebugOption::Button("Player", "add-unlimited-lives", GrantMinutes<RequestUnlimitedHealthBoost>),
    DebugOption::Button("Player", "add-double-rewards", GrantMinutes<RequestDoubleRewardsBoostDebug>),
    DebugOption::Button("Player", "step-gold-counter", Dispatch<UpdateGoldWidget>),
    DebugOption::Button("Player", "social-unlink", UnlinkSocialAccount),
    DebugOption::Button("Resets", "reset-seven-streak", Dispatch<RequestResetSevenStreakEventData>),
    DebugOption::Button("Resets", "reset-multi-bundle", Dispatch<RequestMultiBundleOfferEventDataReset>),
    DebugOption::Button("Resets", "reset-chain-rewards", Dispatch<RequestResetChainRewardEventData>),
    DebugOption::Button("Resets", "reset-limited-offers", Dispatch<RequestResetLimitedTimeOffersEventData>),
};

}  // namespace
