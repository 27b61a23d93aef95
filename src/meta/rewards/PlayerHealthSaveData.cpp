/*
 * Holds the changes to the saved lives and to the end of the unlimited time, whether they come
 * from the game, an old save or the backend. Changes by an amount go through the shared helpers
 * for owned items together with their reason, while the setters write a value directly. Both ways
 * use OnHealthChanged, which updates the analytics and schedules the save. Values from the backend
 * replace the local ones, and the manager and the lives display are then told to update.
 */
#include "meta/rewards/PlayerHealthSaveData.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/storage/Preferences.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "player/OwnedBalance.h"
#include "player/OwnedChange.h"
#include "player/OwnedTime.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

using std::chrono::duration_cast, std::chrono::minutes, std::chrono::seconds;

namespace {

const SaveDefinitionClass<PlayerHealthSaveData> saved(SaveFieldType::Synced);
const RemoteConfigDefinitionClass<PlayerHealthRemoteConfigs> remote;
const RemoteRange livesRanges[] = {{PlayerHealthRemoteConfigs::MaxPlayerHealth, 1, 999},
                                   {PlayerHealthRemoteConfigs::PlayerHealthRefillAmount, 1, 999},
                                   {PlayerHealthRemoteConfigs::PlayerHealthRefillCost, 0, 1'000'000}};

// The last field is the key of the value in the user data of the backend. The balances below and
// UpdateUserDataByBackend use the same key, so they must change together.
constexpr OwnedKind Health{DiffItemId::health, DiffItemType::property, "health"};
constexpr OwnedKind UnlimitedHealth{DiffItemId::unlimited_health, DiffItemType::property, "healthTimer"};
const OwnedBalance healthBalance(Health.SyncKey, [] { return std::int64_t{PlayerHealthSaveData::_playerHealth}; });
const OwnedBalance unlimitedHealthBalance(UnlimitedHealth.SyncKey,
                                          [] { return PlayerHealthSaveData::_unlimitedHealthDateTime; });
// With another key, a level that was started before an update would lose its mark.
constexpr const char* UnlimitedLevelKey = "IsGameplayStartedWithUnlimitedHealth";

void OnHealthChanged() {
  TallymetricEventHelper::UpdateUserDataHealth();
  SaveManager::SaveClassAtFrameEnd<PlayerHealthSaveData>();
}

void ChangeHealth(int amount, DiffType direction, const PlayerHealthSaveData::Diff& diffInfo, bool shouldSendSync) {
  ChangeOwned(PlayerHealthSaveData::_playerHealth, amount, direction, Health, diffInfo, shouldSendSync,
              OnHealthChanged);
}

}  // namespace

void PlayerHealthSaveData::IncreasePlayerHealth(int amount, const Diff& diffInfo, bool shouldSendSync) {
  // The unset value -1 counts as 0 here, so the room is 5 and not 6 when the maximum is 5. With 4
  // lives and an amount of 3 the room is 1, and one life is added.
  const int room = PlayerHealthRemoteConfigs::GetMaxPlayerHealth() - std::max(_playerHealth, 0);
  // Lives can be above the maximum when the maximum has dropped. They are left as they are.
  if (room > 0) ChangeHealth(std::min(amount, room), DiffType::Source, diffInfo, shouldSendSync);
}

void PlayerHealthSaveData::DecreasePlayerHealth(int amount, const Diff& diffInfo, bool shouldSendSync) {
  // At 0, and at -1 before the starting lives are granted, nothing is taken and no diff is made.
  if (_playerHealth > 0) ChangeHealth(amount, DiffType::Sink, diffInfo, shouldSendSync);
}

void PlayerHealthSaveData::AddUnlimitedHealthDurationInMinutes(int amount, const Diff& diffInfo, bool shouldSendSync) {
  const auto left = duration_cast<minutes>(UnlimitedHealthDateTime() - TimeManager::GetUtcTime());
  // Taken before the time is extended, because the audit below needs the old balance. It is in
  // whole minutes: 90 s count as 1, and a time that has run out counts as 0.
  const int before = static_cast<int>(std::max<std::int64_t>(left.count(), 0));
  ExtendOwnedTime(_unlimitedHealthDateTime, minutes(amount), UnlimitedHealth.SyncKey, diffInfo, shouldSendSync,
                  OnHealthChanged);
  AuditOwned(UnlimitedHealth, amount, before, amount < 0 ? DiffType::Sink : DiffType::Source, diffInfo);
}

Engine::DateTime PlayerHealthSaveData::UnlimitedHealthDateTime() {
  return EndOfOwnedTime(UnlimitedHealth.SyncKey, _unlimitedHealthDateTime);
}

// Writes the number as given, without the limit and the diff of the methods above.
void PlayerHealthSaveData::SetPlayerHealth(int health) {
  _playerHealth = health;
  OnHealthChanged();
}

void PlayerHealthSaveData::SetUnlimitedHealth(Engine::DateTime dateTime) {
  _unlimitedHealthDateTime = dateTime;
  OnHealthChanged();
}

void PlayerHealthSaveData::ConvertOldDuration() {
  if (_unlimitedHealthDurationInSeconds == 0) return;
  const auto passed = duration_cast<seconds>(TimeManager::GetSystemTime() - UnlimitedHealthLastChanged);
  // The old saves hold a duration and the moment of its last change. With 3600 s saved and 600 s
  // passed since then, the end lies 3000 s from now.
  SetUnlimitedHealth(TimeManager::GetUtcTime() + seconds(_unlimitedHealthDurationInSeconds) - passed);
  // Zero marks the save as converted, so a later call returns at once and does not extend the time
  // again.
  _unlimitedHealthDurationInSeconds = 0;
}

bool PlayerHealthSaveData::IsGameplayStartedWithUnlimitedHealth() {
  return Engine::Preferences::GetInt(UnlimitedLevelKey) == 1;
}

void PlayerHealthSaveData::SetIsGameplayStartedWithUnlimitedHealth(bool isUnlimited) {
  // Writing waits for the disk, and the first level must not begin with that.
  if (isUnlimited != IsGameplayStartedWithUnlimitedHealth())
    Engine::Preferences::SetInt(UnlimitedLevelKey, isUnlimited);
}

void PlayerHealthSaveData::UpdateUserDataByBackend(const BackendServiceManager::UserData& userData) {
  // The health update comes before the widget signal, so that the widget can show lives that have
  // just been regenerated.
  const auto notify = [] {
    OnHealthChanged();
    Signals::Get<ResetHealthHistory>().Dispatch();
    Signals::Get<RequestHealthUpdate>().Dispatch();
    Signals::Get<UpdateHealthWidget>().Dispatch();
  };
  const auto isFull = [] { return _playerHealth >= PlayerHealthRemoteConfigs::GetMaxPlayerHealth(); };
  const bool wasFull = isFull();
  if (ReadUserData(userData, Health.SyncKey, _playerHealth)) {
    // Going from full to fewer lives here means that they were lost elsewhere. UpdateHealth later
    // compares this copy with the saved start, to see whether a new start has arrived as well.
    if (wasFull && !isFull()) LastGainedWhileFull = PlayerHealthLastGained;
    notify();
  }
  if (Engine::DateTime end; ReadUserData(userData, UnlimitedHealth.SyncKey, end)) {
    SetOwnedTime(_unlimitedHealthDateTime, end, UnlimitedHealth.SyncKey);
    notify();
  }
}

void PlayerHealthSaveData::OnRestored() {
  // Without user data from the backend the restored values stay.
  if (const auto* userData = MarketingSDK::BackendServiceManager().UserDataDictionary())
    UpdateUserDataByBackend(*userData);
}
