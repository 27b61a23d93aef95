/*
 * Keeps how many of the three super powers the player owns and which are unlocked. Gains and
 * losses run through Change, which leaves the counting to ChangeOwned and then saves and signals.
 * Reaching a level sets an unlock flag and may grant a gift by the same path. Counts from the
 * backend are written directly, without ChangeOwned. The arrays are indexed by the enum's value,
 * so their order must agree.
 */
#include "player/SuperPowerSaveData.h"

#include "engine/base/Log.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/ResourceSignals.h"
#include "player/BoosterUtils.h"
#include "player/GlobalSaveData.h"
#include "player/InstalledBuild.h"
#include "player/OwnedBalance.h"
#include "player/OwnedChange.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

using Game::Enum::SuperPowerType;

namespace {

const SaveDefinitionClass<SuperPowerSaveData> superPowerSaveClass(SaveFieldType::Synced);

// The values must run from 0 without gaps in this order: they index Kinds and the saved arrays,
// and IsKnown takes the first and the last as its bounds.
constexpr SuperPowerType All[] = {SuperPowerType::TileBreaker, SuperPowerType::RowBreaker,
                                  SuperPowerType::ColumnBreaker};
// In the order of All. SyncKey is the name under which UpdateUserDataByBackend looks for the
// count, and it is part of the key of the unlock gift.
constexpr OwnedKind Kinds[] = {{DiffItemId::tile_breaker, DiffItemType::property, "hammerPower"},
                               {DiffItemId::row_breaker, DiffItemType::property, "rowBreakerPower"},
                               {DiffItemId::column_breaker, DiffItemType::property, "columnBreakerPower"}};

// Runs at static initialization, when the constexpr tables above are already usable. The lambda
// looks the count up when it is called and so holds no outdated number.
const auto superPowerBalances = [] {
  std::vector<OwnedBalance> balances;
  for (const SuperPowerType type : All)
    balances.emplace_back(Kinds[static_cast<int>(type)].SyncKey,
                          [type] { return std::int64_t{SuperPowerSaveData::GetSuperPowerCount(type)}; });
  return balances;
}();

constexpr int LastBuildWithoutGift = 196;  // players who installed up to this build got the gift another way

// Guards the array accesses: a type outside the range counts as 0 and locked, and changes to it
// are ignored.
bool IsKnown(SuperPowerType type) { return type >= All[0] && type <= All[2]; }

int GiftOf(SuperPowerType type) {
  if (type == SuperPowerType::ColumnBreaker) return RemoteConfigs::ColumnBreakerUnlockCount;
  return type == SuperPowerType::RowBreaker ? RemoteConfigs::RowBreakerUnlockCount
                                            : RemoteConfigs::TileBreakerUnlockCount;
}

// `type` must be known, as it indexes Kinds. `count` refers to the saved element itself, so the
// signal carries the value that ChangeOwned has left there. The amount is passed on as given;
// `direction` tells a gain from a loss.
void Change(int& count, SuperPowerType type, int amount, DiffType direction, const std::optional<DiffInfo>& diffInfo,
            bool shouldSendSync) {
  ChangeOwned(count, amount, direction, Kinds[static_cast<int>(type)], diffInfo, shouldSendSync, [&] {
    SaveManager::SaveClassAtFrameEnd<SuperPowerSaveData>();
    Signals::Get<SuperPowerCountUpdated>().Dispatch(type, count);
  });
}

}  // namespace

int SuperPowerSaveData::GetSuperPowerCount(SuperPowerType type) {
  return IsKnown(type) ? _counts[static_cast<int>(type)] : 0;
}

bool SuperPowerSaveData::IsSuperPowerTypeUnlocked(SuperPowerType type) {
  return IsKnown(type) && _areUnlocked[static_cast<int>(type)];
}

void SuperPowerSaveData::IncreaseSuperPowerCount(SuperPowerType type, int amount,
                                                 const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  if (IsKnown(type)) Change(_counts[static_cast<int>(type)], type, amount, DiffType::Source, diffInfo, shouldSendSync);
}

void SuperPowerSaveData::DecreaseSuperPowerCount(SuperPowerType type, int amount,
                                                 const std::optional<DiffInfo>& diffInfo, bool shouldSendSync) {
  if (IsKnown(type)) Change(_counts[static_cast<int>(type)], type, amount, DiffType::Sink, diffInfo, shouldSendSync);
}

void SuperPowerSaveData::CheckForSuperPowerTypeUnlocking() {
  for (const SuperPowerType type : All) {
    bool& isUnlocked = _areUnlocked[static_cast<int>(type)];
    // Makes repeated calls harmless: an unlocked type is passed over, and one call can unlock
    // several types after a jump in level.
    if (isUnlocked || GlobalSaveData::_level < Game::Common::Utils::GetSuperPowerUnlockLevel(type)) continue;
    // Set before the gift, whose signal could lead back here and would otherwise find the type
    // still locked.
    isUnlocked = true;
    SaveManager::SaveClassAtFrameEnd<SuperPowerSaveData>();
    // Build 196 gets the unlock without the gift, build 197 gets both. The gift of the tile
    // breaker has the once-key "unlock/hammerPower".
    if (InstalledBuild::Number() > LastBuildWithoutGift)
      IncreaseSuperPowerCount(type, GiftOf(type),
                              DiffInfo{DiffReason::unlock, DiffReasonAction::super_power_unlock}.Once(
                                  Engine::Format("unlock/{0}", Kinds[static_cast<int>(type)].SyncKey)),
                              true);
  }
}

void SuperPowerSaveData::UpdateUserDataByBackend(const BackendServiceManager::UserData& userData) {
  for (const SuperPowerType type : All) {
    int& count = _counts[static_cast<int>(type)];
    // A type for which nothing is read is neither saved nor signalled. The unlock flags do not
    // change here.
    if (!ReadUserData(userData, Kinds[static_cast<int>(type)].SyncKey, count)) continue;
    SaveManager::SaveClassAtFrameEnd<SuperPowerSaveData>();
    Signals::Get<SuperPowerCountUpdated>().Dispatch(type, count);
  }
}
