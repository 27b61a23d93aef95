/*
 * Changes the player's saved progress, currencies and options, and tells the rest of the game
 * about it. Gold and stars go through ChangeOwned, which calls back into GoldChanged or
 * StarChanged to request a save and inform observers and signals before the backend record is
 * made. Level changes end in LevelHasChanged, which also runs the unlock checks. Values that come
 * from the backend take a separate path that writes the gold, stars and level directly, so they
 * are not recorded as new changes.
 */
#include "player/GlobalSaveData.h"

#include "foundation/config/RemoteConfigs.h"
#include "foundation/economy/CappedSum.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "player/OwnedBalance.h"
#include "player/OwnedChange.h"
#include "player/PlayerObserver.h"
#include "player/SuperPowerSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

namespace {

const SaveDefinitionClass<GlobalSaveData> saved(SaveFieldType::Synced);

// The sync key serves for sending changes, for the registered balance and for reading the
// backend's value, so all three have to agree.
constexpr OwnedKind Gold{DiffItemId::gold, DiffItemType::currency, "coin"};
constexpr OwnedKind Star{DiffItemId::star, DiffItemType::currency, "star"};
constexpr const char* LevelKey = "levelv2";

// The lambdas read the fields when they are called, not at registration. A balance of -1 is left
// out by OwnedBalance::AddAll.
const OwnedBalance goldBalance(Gold.SyncKey, [] { return std::int64_t{GlobalSaveData::_playerGold}; });
const OwnedBalance starBalance(Star.SyncKey, [] { return std::int64_t{GlobalSaveData::_playerStar}; });
const OwnedBalance levelBalance(LevelKey, [] { return std::int64_t{GlobalSaveData::_level}; });

void Save() { SaveManager::SaveClassAtFrameEnd<GlobalSaveData>(); }

void Toggle(bool& option) {
  option = !option;
  Save();
}

// Runs inside ChangeOwned once the new count is in place, even if the count ended up the same, as
// when gold is taken from an empty balance.
void GoldChanged(bool isIncrease) {
  Save();
  PlayerObserver::Notify(&PlayerObserver::OnGoldChanged, GlobalSaveData::_playerGold);
  Signals::Get<PlayerGoldChanged>().Dispatch(isIncrease);
}

void StarChanged() {
  Save();
  PlayerObserver::Notify(&PlayerObserver::OnStarsChanged, GlobalSaveData::_playerStar);
  Signals::Get<PlayerStarChanged>().Dispatch();
}

void AddPendingMinutes(int& waitingMinutes, int minutes) {
  // A negative number of minutes counts as 0, so waiting time is not reduced here.
  waitingMinutes = CappedSum(waitingMinutes, std::max(minutes, 0));
  Save();
}

void TrackMilestone(int wonLevel) {
  // Matches 20, 40 and so on up to 200; winning level 40 sends bv_level_completed_40, while 50 and
  // 220 send nothing.
  if (wonLevel >= 20 && wonLevel <= 200 && wonLevel % 20 == 0)
    MarketingSDK::AppTracking().TrackEvent(Engine::Format("bv_level_completed_{0}", wonLevel));
}

// The order matters to observers: OnLevelNumberChanged comes before the unlock checks and
// OnLevelReached after them, so a handler of the latter finds boosters already unlocked.
void LevelHasChanged() {
  Save();
  PlayerObserver::Notify(&PlayerObserver::OnLevelNumberChanged, GlobalSaveData::_level);
  GlobalSaveData::CheckForBoosterUnlocking();
  SuperPowerSaveData::CheckForSuperPowerTypeUnlocking();
  PlayerObserver::Notify(&PlayerObserver::OnLevelReached);
  Signals::Get<LevelChanged>().Dispatch();
}

void Unlock(const char* name, BoosterData& booster, int fromLevel, int& waitingMinutes) {
  // An unlocked booster returns early, which makes it harmless to repeat the check on each level
  // change.
  if (booster.isUnlocked || GlobalSaveData::_level < fromLevel) return;
  booster.isUnlocked = true;
  Save();
  // The waiting minutes are set to 0 as they are taken, so a second call cannot grant them again.
  // With 30 minutes waiting for the bomb, the claim id is built from "unlock/bomb/30".
  if (const int minutes = std::exchange(waitingMinutes, 0); minutes > 0)
    booster.AddUnlimitedTime(minutes,
                             DiffInfo{DiffReason::unlock, DiffReasonAction::booster_unlock}.Once(
                                 Engine::Format("unlock/{0}/{1}", name, minutes)),
                             true);
}

}  // namespace

void GlobalSaveData::IncreaseGold(int amount, const Diff& diffInfo, bool shouldSendSync) {
  ChangeOwned(_playerGold, amount, DiffType::Source, Gold, diffInfo, shouldSendSync, [] { GoldChanged(true); });
}

void GlobalSaveData::DecreaseGold(int amount, const Diff& diffInfo, bool shouldSendSync) {
  // ChangeOwned returns a negative change for a sink, so the sign is turned. The result is what
  // was really taken: a cost of 50 with 30 gold adds 30 to the sink total, and a refused amount
  // adds nothing.
  const int spent =
      -ChangeOwned(_playerGold, amount, DiffType::Sink, Gold, diffInfo, shouldSendSync, [] { GoldChanged(false); });
  if (spent > 0) SetGoldSinkAmount(CappedSum(GoldSinkAmount, spent));
}

void GlobalSaveData::IncreaseStar(int amount, const Diff& diffInfo, bool shouldSendSync) {
  // Adding 0 is skipped because ChangeOwned would turn an ungranted count of -1 into 0 and record
  // an empty change.
  if (amount != 0) ChangeOwned(_playerStar, amount, DiffType::Source, Star, diffInfo, shouldSendSync, StarChanged);
}

void GlobalSaveData::DecreaseStar(int amount, const Diff& diffInfo, bool shouldSendSync) {
  ChangeOwned(_playerStar, amount, DiffType::Sink, Star, diffInfo, shouldSendSync, StarChanged);
}

void GlobalSaveData::SetGoldSinkAmount(int amount) {
  GoldSinkAmount = amount;
  PlayerObserver::Notify(&PlayerObserver::OnEngagementChanged);
}

void GlobalSaveData::SetLastShownLevel(int level) {
  LastShownLevel = level;
  PlayerObserver::Notify(&PlayerObserver::OnEngagementChanged);
}

void GlobalSaveData::IncrementLevel() {
  // Asked once, before anything changes, so that the whole method follows the same branch even if
  // an observer of OnLevelWon alters the league state.
  const bool isInLeague = PlayerObserver::Any(&PlayerObserver::IsInEndlessLeague);
  if (isInLeague) {
    ++_endlessLeagueLevelIndex;
  } else {
    // Winning level 40 leaves _previousLevel at 40 and _level at 41. In the league both stay as
    // they are and the league index rises instead.
    _previousLevel = _level++;
    _isPlayingCurrentLevelFirstTime = true;
  }
  PlayerObserver::Notify(&PlayerObserver::OnLevelWon, isInLeague);
  if (!isInLeague) {
    // _level already names the next level, so the won one is taken from _previousLevel.
    TrackMilestone(_previousLevel);
    SyncOwned(LevelKey, _level, 1, {}, true);
  }
  // Runs after a league win too, although _level is unchanged then.
  LevelHasChanged();
}

void GlobalSaveData::SetLevelForDebug(int level) {
  // Levels start at 1, so 0 or a negative input becomes 1. _previousLevel is not touched, and no
  // milestone is tracked.
  _level = std::max(level, 1);
  SyncOwned(LevelKey, _level, 1, {}, true);
  PlayerObserver::Notify(&PlayerObserver::OnLevelSetForDebug);
  LevelHasChanged();
}

void GlobalSaveData::ResetEndlessLevelIndex() {
  _endlessLeagueLevelIndex = 1;
  ++EndlessLeagueSeasons;
  PlayerObserver::Notify(&PlayerObserver::OnEndlessLevelIndexReset);
}

void GlobalSaveData::IncreaseWinStreakCount() {
  ++_winStreakCount;
  // The booster streak starts to count at the unlock level, so it can be shorter than
  // _winStreakCount.
  if (_level >= RemoteConfigs::WinStreakUnlockLevel) ++_boosterWinStreakCount;
}

void GlobalSaveData::ResetWinStreakCount() {
  _winStreakCount = 0;
  // Keeps the streak that has just ended. Another reset without a win in between overwrites it
  // with 0.
  PreviousBoosterWinStreakCount = std::exchange(_boosterWinStreakCount, 0);
}

void GlobalSaveData::IncrementPrematureBoughtRocketBoosterMinutes(int minutes) {
  AddPendingMinutes(_prematureBoughtRocketBoosterMinutes, minutes);
}
void GlobalSaveData::IncrementPrematureBoughtBombBoosterMinutes(int minutes) {
  AddPendingMinutes(_prematureBoughtBombBoosterMinutes, minutes);
}
void GlobalSaveData::IncrementPrematureBoughtColorBlasterBoosterMinutes(int minutes) {
  AddPendingMinutes(_prematureBoughtColorBlasterBoosterMinutes, minutes);
}

void GlobalSaveData::CheckForBoosterUnlocking() {
  // These names become part of the claim ids, so changing one changes the id under which its
  // waiting minutes are granted.
  Unlock("rocket", RocketBooster, RemoteConfigs::BoosterRocketUnlockLevel, _prematureBoughtRocketBoosterMinutes);
  Unlock("bomb", BombBooster, RemoteConfigs::BoosterBombUnlockLevel, _prematureBoughtBombBoosterMinutes);
  Unlock("color_blaster", ColorBlasterBooster, RemoteConfigs::BoosterColorBlasterUnlockLevel,
         _prematureBoughtColorBlasterBoosterMinutes);
}

void GlobalSaveData::ToggleMusic() { Toggle(_isMusicEnabled); }
void GlobalSaveData::ToggleSound() { Toggle(_isSoundEnabled); }
void GlobalSaveData::ToggleVibration() { Toggle(_isVibrationEnabled); }
void GlobalSaveData::ToggleHintDisplay() { Toggle(_isHintDisplayActive); }

void GlobalSaveData::ToggleNotification() {
  Toggle(_isNotificationEnabled);
  // Comes after the toggle because it passes on the new state.
  MarketingSDK::NotificationManager().SetIsEnabled(_isNotificationEnabled);
}

void GlobalSaveData::ToggleChatMessages() {
  Toggle(_isChatMessagesEnabled);
  Signals::Get<RequestUpdateTeamInformation>().Dispatch(false, true, {}, true);
}

void GlobalSaveData::SetUsername(std::string username) {
  // The first name is free. With a limit of 1, the first call leaves the count at 0, the second
  // raises it to 1, and CanChangeUsername then returns false. The limit is not checked here, so
  // callers have to ask first.
  if (_usernameSet) ++_usernameChangeCount;
  _username = std::move(username);
  _usernameSet = true;
  Save();
}

bool GlobalSaveData::CanChangeUsername() { return _usernameChangeCount < RemoteConfigs::UsernameChangeCount; }

void GlobalSaveData::UpdateUserDataByBackend(const BackendServiceManager::UserData& userData) {
  // True means that a usable value was present, not that it differs, so the signals also go out
  // for an unchanged amount.
  if (ReadUserData(userData, Gold.SyncKey, _playerGold)) {
    PlayerObserver::Notify(&PlayerObserver::OnGoldChanged, _playerGold);
    Signals::Get<ResetGoldHistory>().Dispatch();
    Signals::Get<ForceUpdateGoldWidgetGoldAmount>().Dispatch();
  }
  if (ReadUserData(userData, Star.SyncKey, _playerStar)) {
    PlayerObserver::Notify(&PlayerObserver::OnStarsChanged, _playerStar);
    Signals::Get<ResetStarHistory>().Dispatch();
    Signals::Get<UpdateStarWidget>().Dispatch();
  }
  for (BoosterData* booster : {&RocketBooster, &BombBooster, &ColorBlasterBooster})
    booster->UpdateUserDataByBackend(userData);
  SuperPowerSaveData::UpdateUserDataByBackend(userData);

  std::int64_t level = _level;
  // The bound is well below the largest int, which keeps the cast below exact and leaves room for
  // later increments.
  constexpr std::int64_t highest = 1'000'000'000;  // others follow it
  // The key "level" is consulted when "levelv2" is missing or unusable. If both fail, the level
  // stays as it was.
  if (!ReadUserData(userData, LevelKey, 1, highest, level)) ReadUserData(userData, "level", 1, highest, level);
  if (level != _level) {
    _level = static_cast<int>(level);
    PlayerObserver::Notify(&PlayerObserver::OnLevelNumberChanged, _level);
    Signals::Get<OnLevelChangedByBackend>().Dispatch();
  }
  Save();
  Signals::Get<UpdateOptionsPopup>().Dispatch();
  Signals::Get<UserDataUpdatedByBackend>().Dispatch();
}

void GlobalSaveData::OnRestored() {
  // Without user data the restored values stand. The widgets are refreshed either way, and
  // observers are told last, when the backend's values are already in place.
  if (const auto* userData = MarketingSDK::BackendServiceManager().UserDataDictionary())
    UpdateUserDataByBackend(*userData);
  Signals::Get<ForceUpdateGoldWidgetGoldAmount>().Dispatch();
  Signals::Get<UpdateStarWidget>().Dispatch();
  PlayerObserver::Notify(&PlayerObserver::OnRestored);
}
