#include "meta/rewards/PlayerHealthManager.h"

#include "app/game/GameManager.h"
#include "engine/data/RegisterComponent.h"
#include "events/framework/EventSystemConditionHelper.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"

ENGINE_COMPONENT(PlayerHealthManager);

using std::chrono::duration_cast, std::chrono::seconds;

namespace Game::PlayerHealth {

namespace {

using Saved = PlayerHealthSaveData;
constexpr int LastBuildWithDuration = 205;

int Most() { return PlayerHealthRemoteConfigs::GetMaxPlayerHealth(); }
seconds Cooldown() { return seconds(std::max(PlayerHealthRemoteConfigs::PlayerHealthCooldownInSeconds, 1)); }

}  // namespace

int PlayerHealthManager::UnlimitedRemainingTime() {
  const auto left = duration_cast<seconds>(Saved::_unlimitedHealthDateTime - TimeManager::GetUtcTime());
  return static_cast<int>(std::max<std::int64_t>(left.count(), 0));
}

int PlayerHealthManager::GetRemainingSecondsToGainAllHealth() {
  // The level that is being played may cost one more.
  const bool isAtStake = !GlobalSaveData::_isGameplayFinished && !Saved::IsGameplayStartedWithUnlimitedHealth();
  const int waiting = Most() - Saved::_playerHealth - (isAtStake ? 0 : 1);
  return RemainingTime() + waiting * static_cast<int>(Cooldown().count());
}

void PlayerHealthManager::OnCreated() {
  Singleton::OnCreated();
  if (!IsInstance()) return;
  if (GameManager::InstalledBuildNumber() <= LastBuildWithDuration) Saved::ConvertOldDuration();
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
  if (IsInstance()) ResetStaticVariables();
  Singleton::OnDestroyed();
}

void PlayerHealthManager::OnFrame() {
  if (Saved::_playerHealth == -1) return;
  _updateIntervalTimer -= Time::Delta();
  if (_updateIntervalTimer >= 0) return;
  _updateIntervalTimer = TimeUpdateInterval;
  UpdateAndTell();
}

void PlayerHealthManager::UpdateAndTell() {
  UpdateHealth();
  Signals::Get<PlayerHealthChangedByTimer>().Dispatch();
}

bool PlayerHealthManager::UpdateHealth() {
  if (Saved::_playerHealth >= Most()) {
    _healthGainRemainingTime = 0;
    return false;
  }
  const auto elapsed = [] { return TimeManager::GetSystemTime() - Saved::PlayerHealthLastGained; };
  while (elapsed() > Cooldown()) {
    Saved::IncreasePlayerHealth(1, DiffInfo{DiffReason::offline_action, DiffReasonAction::cooldown_finish}, true);
    Saved::PlayerHealthLastGained += Cooldown();
    if (Saved::_playerHealth < Most()) continue;
    Saved::PlayerHealthLastGained = TimeManager::GetSystemTime();
    _healthGainRemainingTime = 0;
    return true;
  }
  _healthGainRemainingTime = static_cast<int>((Cooldown() - duration_cast<seconds>(elapsed())).count());
  return true;
}

// Only a full stock does not count already.
void PlayerHealthManager::SetLastGained(DateTime time) {
  if (Saved::_playerHealth < Most()) return;
  Saved::PlayerHealthLastGained = time;
  SaveManager::SaveClassAtFrameEnd<Saved>();
}

void PlayerHealthManager::OnApplicationPreFocus(bool hasFocus) {
  if (!hasFocus) SetLastGained(TimeManager::GetSystemTime());
}

void PlayerHealthManager::OnRequestIncrease(int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  if (Saved::_playerHealth >= Most() - 1) Saved::PlayerHealthLastGained = TimeManager::GetSystemTime();
  Saved::IncreasePlayerHealth(amount, diffInfo, shouldSendSync);
  UpdateAndTell();
}

void PlayerHealthManager::OnRequestDecrease(int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  Saved::DecreasePlayerHealth(amount, diffInfo, shouldSendSync);
  UpdateAndTell();
}

void PlayerHealthManager::OnRequestUnlimited(int minutes, const std::optional<DiffInfo>& diffInfo,
                                             bool shouldSendSync) {
  if (minutes == -1) {
    Saved::SetUnlimitedHealth(TimeManager::UnsetDateTime);
  } else {
    EventSystemConditionHelper::HasGainedOrSessionStartedWithUnlimitedHealth = true;
    Saved::AddUnlimitedHealthDurationInMinutes(minutes, diffInfo, shouldSendSync);
    UpdateHealth();
    Signals::Get<PlayerUnlimitedHealthIncreased>().Dispatch();
  }
  UpdateAndTell();
}

}  // namespace Game::PlayerHealth
