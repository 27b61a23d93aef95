/*
 * Changes a player's booster counts and unlimited periods and keeps saving, interface and
 * reporting in step. Each booster type maps to two owned kinds, a count and a time, whose sync
 * keys link the local fields to the backend's data. Changes made here or read from the backend end
 * in Changed, which requests a save and signals the booster's type.
 */
#include "player/BoosterData.h"

#include <limits>
#include <vector>

#include "foundation/signals/ResourceSignals.h"
#include "player/GlobalSaveData.h"
#include "player/OwnedBalance.h"
#include "player/OwnedChange.h"
#include "player/OwnedTime.h"
#include "player/PlayerObserver.h"
#include "sdk/core/save/SaveManager.h"

using Game::Enum::BoosterType;

namespace {

const OwnedKind& CountOf(BoosterType type) {
  using enum DiffItemType;
  // Indexed by the enum's number, so the order must match BoosterType, and a new type needs an
  // entry here and in TimeOf. The array is static, so the returned reference stays valid.
  static constexpr OwnedKind kinds[] = {{DiffItemId::rocket_booster, property, "rocketBooster"},
                                        {DiffItemId::bomb_booster, property, "bombBooster"},
                                        {DiffItemId::color_blaster_booster, property, "colorBlasterBooster"}};
  return kinds[static_cast<int>(type)];
}

const OwnedKind& TimeOf(BoosterType type) {
  using enum DiffItemType;
  static constexpr OwnedKind kinds[] = {
      {DiffItemId::unlimited_rocket_booster, property, "rocketBoosterTimer"},
      {DiffItemId::unlimited_bomb_booster, property, "bombBoosterTimer"},
      {DiffItemId::unlimited_color_blaster_booster, property, "colorBlasterBoosterTimer"}};
  return kinds[static_cast<int>(type)];
}

const auto boosterBalances = [] {
  std::vector<OwnedBalance> balances;
  for (const BoosterData* booster : GlobalSaveData::Boosters()) {
    // Two balances are added per booster, so sizes 0, 2 and 4 give types 0, 1 and 2. This holds
    // only while both additions stay together and Boosters() follows the enum's order.
    const auto type = static_cast<BoosterType>(balances.size() / 2);
    // The balance reads the count through the pointer whenever it is asked, so the booster object
    // must stay in place.
    balances.emplace_back(CountOf(type).SyncKey, [booster] { return std::int64_t{booster->boosterCount}; });
    balances.emplace_back(TimeOf(type).SyncKey, [booster] { return booster->unlimitedTime; });
  }
  return balances;
}();

}  // namespace

void BoosterData::Changed() const {
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  Signals::Get<UIManagerBoosterCountsChangedSignal>().Dispatch(_type);
}

void BoosterData::IncreaseBoosterCount(int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  ChangeOwned(boosterCount, amount, DiffType::Source, CountOf(_type), diffInfo, shouldSendSync, [this] { Changed(); });
}

void BoosterData::DecreaseBoosterCount(int amount, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  ChangeOwned(boosterCount, amount, DiffType::Sink, CountOf(_type), diffInfo, shouldSendSync, [this] {
    // Only spending tells the observers; an increase goes straight to Changed.
    PlayerObserver::Notify(&PlayerObserver::OnBoosterSpent, _type);
    Changed();
  });
}

Engine::DateTime BoosterData::UnlimitedUntil() const { return EndOfOwnedTime(TimeOf(_type).SyncKey, unlimitedTime); }

int BoosterData::RemainingMinutes() const {
  // An ended or unset period counts as 0 and never gives a negative number.
  if (!IsInsideUnlimitedTime()) return 0;
  const auto left = UnlimitedUntil() - TimeManager::GetUtcTime();
  // Rounds down: 90 seconds left give 1 minute, 59 seconds give 0.
  return static_cast<int>(std::chrono::floor<std::chrono::minutes>(left).count());
}

void BoosterData::AddUnlimitedTime(int minutes, const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  if (!isUnlocked) return;
  constexpr int most = std::numeric_limits<int>::max() / 60;  // the backend counts seconds
  // Read before the extension, because both the limit check and the audit below need the old
  // balance.
  const int remaining = RemainingMinutes();
  // Compares with a difference because minutes + remaining could overflow. The limit is 35791394
  // minutes, so with 10 remaining at most 35791384 are accepted; zero passes and negative values
  // are refused.
  if (minutes < 0 || minutes > most - remaining) {
    Engine::Log::Error("{} minutes of a free booster are refused", minutes);
    return;
  }
  ExtendOwnedTime(unlimitedTime, std::chrono::minutes(minutes), TimeOf(_type).SyncKey, diffInfo, shouldSendSync,
                  [this] {
                    PlayerObserver::Notify(&PlayerObserver::OnUnlimitedBoosterGained);
                    Changed();
                  });
  AuditOwned(TimeOf(_type), minutes, remaining, DiffType::Source, diffInfo);
}

void BoosterData::ResetUnlimitedTime() {
  unlimitedTime = TimeManager::UnsetDateTime;
  Changed();
}

void BoosterData::SendDiffEventForTimedBoosterUsage(const std::optional<DiffInfo>& diffInfo) const {
  // Changes no stored time; it only reports, with the minutes left as the balance.
  AuditOwned(TimeOf(_type), -1, RemainingMinutes(), DiffType::Sink, diffInfo);
}

void BoosterData::UpdateUserDataByBackend(const BackendServiceManager::UserData& userData) {
  // Both results are stored first, so the time is read even when a count was found. Joining the
  // calls with || would skip the second.
  const bool hasCount = ReadUserData(userData, CountOf(_type).SyncKey, boosterCount);
  Engine::DateTime end;
  const bool hasTime = ReadUserData(userData, TimeOf(_type).SyncKey, end);
  // The end is read into a local, so unlimitedTime changes only through SetOwnedTime and stays
  // untouched when the data has no time.
  if (hasTime) SetOwnedTime(unlimitedTime, end, TimeOf(_type).SyncKey);
  if (hasCount || hasTime) Changed();
}
