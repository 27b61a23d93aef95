/*
 * Carries menu rewards and reward popups between components through signal types. Reward data and
 * popup properties travel as shared pointers, so forward declarations are enough here. Requests
 * answer nothing themselves, since Dispatch returns void.
 */
#pragma once
#include <memory>
#include <vector>

#include "foundation/signals/Signals.h"

class BaseRewardEarnPopupProperties;
class MenuRewardsData;
class RewardMiniPopupProperties;

// Rewards that are shown on the menu one after another.
struct MenuRewardsDataAnimationFinished : ASignal<> {};
// This and the next signal have the same payload, so only the chosen type tells the listener which
// request was meant.
struct RequestAddPreWaitingMenuRewardsData : ASignal<std::shared_ptr<MenuRewardsData>> {};
struct RequestAddPostWaitingMenuRewardsData : ASignal<std::shared_ptr<MenuRewardsData>> {};
// datas, onComplete
struct RequestShowMenuRewardsDataImmediate : ASignal<std::vector<std::shared_ptr<MenuRewardsData>>, Action<>> {};
struct RequestShowRewardEarnPopup : ASignal<std::shared_ptr<BaseRewardEarnPopupProperties>> {};
struct RewardEarnPopupStateChanged : ASignal<bool> {};  // isOpen
struct OnMenuRewardsAreInterrupted : ASignal<> {};
struct RewardVisuallyFinished : ASignal<> {};
struct RequestShowRewardMiniPopup : ASignal<std::shared_ptr<RewardMiniPopupProperties>> {};
