#pragma once
#include <memory>

#include "foundation/signals/Signals.h"

class DoubleBoosterTooltipProperties;
namespace Game::Enum {
enum class BoosterType : int;
}

// The level start popup and its boosters.
struct ShowLevelStartPopup : ASignal<> {};
struct CloseLevelStartPopup : ASignal<> {};
struct LevelStartPlaySignal : ASignal<DateTime> {};  // when Play was tapped, in UTC
struct BoosterBuySignal : ASignal<BoosterType> {};
struct RequestLevelStartPopupBoosterContainerCanvasOverriding : ASignal<bool> {};  // state
struct RequestShowDoubleBoosterTooltip : ASignal<std::shared_ptr<DoubleBoosterTooltipProperties>> {};
struct WinStreakInfoClicked : ASignal<> {};
namespace UI::Popups::Booster {
struct LockedBoosterButtonClicked : ASignal<int, int> {};  // toolTipIndex, unlockLevel
struct BoosterUIItemPurchasePopSignal : ASignal<BoosterType> {};
}  // namespace UI::Popups::Booster
