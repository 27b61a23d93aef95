#pragma once
#include <optional>

#include "foundation/economy/DiffInfo.h"
#include "foundation/signals/Signals.h"

enum class DiffReasonAction : int;
namespace Game::Enum {
enum class BoosterType : int;
enum class SuperPowerType : int;
}  // namespace Game::Enum

// Changes to the player's inventory. Each request has exactly one listener, which applies it. Timed boosts are in
// minutes; the last flag says whether the change is also sent to the backend.
struct PlayerGoldChanged : ASignal<bool> {};       // isIncrease
struct WonLevelYieldedMoreGold : ASignal<int> {};  // amount, which was collected after the win
struct PlayerStarChanged : ASignal<> {};
struct RequestSpendGold : ASignal<int, std::optional<DiffInfo>, bool> {};    // amount, diffInfo, shouldSendSync
struct RequestSpendStar : ASignal<int, std::optional<DiffInfo>, bool> {};    // amount, diffInfo, shouldSendSync
struct RequestCollectGold : ASignal<int, std::optional<DiffInfo>, bool> {};  // amount, diffInfo, shouldSendSync
struct RequestCollectStar : ASignal<int, std::optional<DiffInfo>, bool> {};  // amount, diffInfo, shouldSendSync
// amount, diffInfo, shouldSendSync
struct RequestIncreasePlayerHealth : ASignal<int, std::optional<DiffInfo>, bool> {};
// amount, diffInfo, shouldSendSync
struct RequestDecreasePlayerHealth : ASignal<int, std::optional<DiffInfo>, bool> {};
struct RequestSetHealthLastGained : ASignal<DateTime> {};
struct RequestCheckMaxHealth : ASignal<DiffReasonAction> {};
// durationInMinutes, diffInfo, shouldSendSync
struct RequestUnlimitedHealthBoost : ASignal<int, std::optional<DiffInfo>, bool> {};
// timeInMinutes, diffInfo, shouldSendSync
struct RequestDoubleRewardsBoost : ASignal<int, std::optional<DiffInfo>, bool> {};
// timeInMinutes, diffInfo, shouldSendSync
struct RequestDoubleRewardsBoostDebug : ASignal<int, std::optional<DiffInfo>, bool> {};
struct RequestUpdateDoubleBoost : ASignal<> {};
struct RequestHealthUpdate : ASignal<> {};
struct PlayerUnlimitedHealthIncreased : ASignal<> {};
struct PlayerHealthChangedByTimer : ASignal<> {};
// boosterType, amount, diffInfo, shouldSendSync
struct RequestIncreaseBoosterCount : ASignal<BoosterType, int, std::optional<DiffInfo>, bool> {};
// boosterType, amountInMinutes, diffInfo, shouldSendSync
struct RequestTimedBooster : ASignal<BoosterType, int, std::optional<DiffInfo>, bool> {};
struct RequestTimedBoosterReset : ASignal<BoosterType> {};
struct UIManagerBoosterCountsChangedSignal : ASignal<BoosterType> {};
// superPowerType, amount, diffInfo, shouldSendSync
struct RequestIncreaseSuperPowerCount : ASignal<SuperPowerType, int, std::optional<DiffInfo>, bool> {};
struct SuperPowerCountUpdated : ASignal<SuperPowerType, int> {};  // superPowerType, newAmount
