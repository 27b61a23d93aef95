/*
 * Turns the time since the saved start of a cooldown into lives, and applies the requests that add
 * or take lives. OnFrame runs the update about once a second. Requests arrive as signals, change
 * PlayerHealthSaveData and then run the same update. UpdateHealth reads and moves
 * PlayerHealthLastGained, and the seconds that are left go into a static that RemainingTime
 * returns.
 */
#include "meta/rewards/PlayerHealthManager.h"

#include "engine/assets/RegisterComponent.h"
#include "events/framework/EventSystemConditionHelper.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/OtherDevices.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "player/InstalledBuild.h"
#include "sdk/core/save/SaveManager.h"

ENGINE_COMPONENT(PlayerHealthManager);

using std::chrono::duration_cast, std::chrono::seconds;

namespace Game::PlayerHealth {

namespace {

using Saved = PlayerHealthSaveData;
constexpr int LastBuildWithDuration = 205;

int MaxHealth() { return PlayerHealthRemoteConfigs::GetMaxPlayerHealth(); }
// At least one second, because with zero or less the start of the cooldown would stand still or
// run backwards in UpdateHealth.
seconds Cooldown() { return seconds(std::max(PlayerHealthRemoteConfigs::PlayerHealthCooldownInSeconds, 1)); }

}  // namespace

int PlayerHealthManager::UnlimitedRemainingTime() {
  const auto left = duration_cast<seconds>(Saved::UnlimitedHealthDateTime() - TimeManager::GetUtcTime());
  // An end that has passed gives a negative count, which is reported as 0.
  return static_cast<int>(std::max<std::int64_t>(left.count(), 0));
}

int PlayerHealthManager::GetRemainingSecondsToGainAllHealth() {
  // An unfinished level costs one more life at the next start.
  const bool mayLoseLife = !GlobalSaveData::_isGameplayFinished && !Saved::IsGameplayStartedWithUnlimitedHealth();
  // RemainingTime covers the running cooldown, hence the 1. With 2 of 5 lives, 600 s left and
  // cooldowns of 1800 s this is 600 + 2 * 1800 = 4200 s, or 6000 s if a life may still be lost.
  const int fullCooldowns = MaxHealth() - Saved::_playerHealth - (mayLoseLife ? 0 : 1);
  return RemainingTime() + fullCooldowns * static_cast<int>(Cooldown().count());
}

void PlayerHealthManager::OnCreated() {
  Singleton::OnCreated();
  // A second instance must not listen, or one request would change the lives twice.
  if (!IsInstance()) return;
  if (InstalledBuild::Number() <= LastBuildWithDuration) Saved::ConvertOldDuration();
  Signals::Get<RequestIncreasePlayerHealth>().AddListener(this, &PlayerHealthManager::OnRequestIncrease);
  Signals::Get<RequestDecreasePlayerHealth>().AddListener(this, &PlayerHealthManager::OnRequestDecrease);
  Signals::Get<RequestSetHealthLastGained>().AddListener(this, &PlayerHealthManager::SetLastGained);
  Signals::Get<RequestUnlimitedHealthBoost>().AddListener(this, &PlayerHealthManager::OnRequestUnlimited);
  Signals::Get<RequestHealthUpdate>().AddListener(this, &PlayerHealthManager::UpdateHealth);
}

void PlayerHealthManager::OnEnabled() {
  MarketingSDK::OnApplicationPreFocus.Add(this, &PlayerHealthManager::OnApplicationPreFocus);
}

void PlayerHealthManager::OnDisabled() {
  MarketingSDK::OnApplicationPreFocus.Remove(this, &PlayerHealthManager::OnApplicationPreFocus);
}

void PlayerHealthManager::OnDestroyed() {
  // The remaining time is static, so a duplicate that is destroyed must not reset it for the real
  // instance.
  if (IsInstance()) ResetStaticVariables();
  Singleton::OnDestroyed();
}

void PlayerHealthManager::OnFrame() {
  // The starting lives have not been granted yet, so there is nothing to regenerate.
  if (Saved::_playerHealth == -1) return;
  _updateIntervalTimer -= Time::Delta();
  if (_updateIntervalTimer >= 0) return;
  _updateIntervalTimer = TimeUpdateInterval;
  UpdateAndNotify();
}

void PlayerHealthManager::UpdateAndNotify() {
  UpdateHealth();
  Signals::Get<PlayerHealthChangedByTimer>().Dispatch();
}

// Another device may have lost lives or got them back since this one was used. They come back from the time that is in
// its saves, not from what this device remembers. A backend that never tells must not keep them away.
bool PlayerHealthManager::MustWaitForOtherDevices() {
  constexpr int most = 30;
  _updatesWaited = OtherDevices::MayHaveNews() ? _updatesWaited + 1 : 0;
  // Outside a level, updates 1 to 30 wait and the 31st goes on. In a level the wait has no limit.
  // An update without possible news sets the count back to 0.
  return _updatesWaited > 0 && (GameStatus::IsInLevel() || _updatesWaited <= most);
}

bool PlayerHealthManager::UpdateHealth() {
  // The level that the last run left unfinished costs its life first. The time away then gives it back.
  if (!GlobalSaveData::_isGameplayFinished && GameStatus::CurrentGameState != GameState::Gameplay) return false;
  if (Saved::_playerHealth >= MaxHealth()) {
    _healthGainRemainingTime = 0;
    return false;
  }
  if (MustWaitForOtherDevices()) return true;
  // If the start is still the one from before the loss on another device, it says nothing about
  // when the life was lost. Counting from it could give the lives back at once. The marker is
  // cleared here, after the wait, so that it serves for one check.
  const bool isUnknown = std::exchange(Saved::LastGainedWhileFull, {}) == Saved::PlayerHealthLastGained;
  if (const DateTime now = TimeManager::GetUtcTime(); isUnknown || Saved::PlayerHealthLastGained > now) {
    Saved::PlayerHealthLastGained = now;  // the clock was ahead, or another device has ended before it saved the time
    SaveManager::SaveClassAtFrameEnd<Saved>();
  }
  const auto elapsed = [] { return TimeManager::GetUtcTime() - Saved::PlayerHealthLastGained; };
  // With a cooldown of 1800 s and 4000 s elapsed, this gives two lives and moves the start by 3600
  // s. The other 400 s still count, so 1400 s remain.
  while (elapsed() > Cooldown()) {
    Saved::IncreasePlayerHealth(1, DiffInfo{DiffReason::offline_action, DiffReasonAction::cooldown_finish}, true);
    Saved::PlayerHealthLastGained += Cooldown();
    if (Saved::_playerHealth < MaxHealth()) continue;
    // Time beyond the last life is dropped. It must not count towards a life that is lost later.
    Saved::PlayerHealthLastGained = TimeManager::GetUtcTime();
    _healthGainRemainingTime = 0;
    return true;
  }
  _healthGainRemainingTime = static_cast<int>((Cooldown() - duration_cast<seconds>(elapsed())).count());
  return true;
}

// Below the maximum a cooldown is already running, and it keeps its phase.
void PlayerHealthManager::SetLastGained(DateTime time) {
  if (Saved::_playerHealth < MaxHealth()) return;
  Saved::PlayerHealthLastGained = time;
  SaveManager::SaveClassAtFrameEnd<Saved>();
}

void PlayerHealthManager::OnApplicationPreFocus(bool hasFocus) {
  if (!hasFocus) SetLastGained(TimeManager::GetUtcTime());
}

void PlayerHealthManager::OnRequestIncrease(int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  // With 4 of 5 lives, one more ends the cooldown, so the start is set to the present. With fewer
  // lives the running cooldown keeps its start.
  if (Saved::_playerHealth >= MaxHealth() - 1) Saved::PlayerHealthLastGained = TimeManager::GetUtcTime();
  Saved::IncreasePlayerHealth(amount, diffInfo, shouldSendSync);
  UpdateAndNotify();
}

void PlayerHealthManager::OnRequestDecrease(int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  // This leaves the start of the cooldown alone. With full lives, RequestSetHealthLastGained must
  // come before this request, because SetLastGained does nothing once a life is missing.
  Saved::DecreasePlayerHealth(amount, diffInfo, shouldSendSync);
  UpdateAndNotify();
}

void PlayerHealthManager::OnRequestUnlimited(int minutes, const std::optional<DiffInfo>& diffInfo,
                                             bool shouldSendSync) {
  // Here -1 is no duration: it ends the unlimited time, and no increase is announced.
  if (minutes == -1) {
    Saved::SetUnlimitedHealth(TimeManager::UnsetDateTime);
  } else {
    EventSystemConditionHelper::HasGainedOrSessionStartedWithUnlimitedHealth = true;
    Saved::AddUnlimitedHealthDurationInMinutes(minutes, diffInfo, shouldSendSync);
    UpdateHealth();
    Signals::Get<PlayerUnlimitedHealthIncreased>().Dispatch();
  }
  UpdateAndNotify();
}

}  // namespace Game::PlayerHealth
