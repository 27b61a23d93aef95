#pragma once
#include <string>

#include "meta/rewards/MenuRewardsData.h"

class BaseRewardAnimationUIItem;
class IBaseEventManager;
class TimerWidget;

// How the store, the offers and the gifts present what they sell and grant.
namespace StoreRewards {

// Opens the success popup, once no reward waits to be collected. `closeAction` runs when the player confirms it.
void ShowSuccessPopup(const Action<>& closeAction);

// For a purchase whose screen is gone, such as one of an earlier run: likewise, once the player is at home.
void ShowLatePurchase(const Action<>& showRewards);
void ShowLatePurchase(const MenuRewardsDatas& records, const std::string& title);

// The reward popup of a purchase: its title is animated and skewed.
PopupShowProperties PurchaseLook(MenuRewardsAcquireType acquireType, std::string title, float delay = 0);

// A callback that hands the manager's turn back to the automatic popups.
Action<> ResumeAutoPopups(IBaseEventManager& manager);

// For rewards that were granted without an animation to follow.
void RefreshCounters();

// Shows one reward of an offer, whose times are seconds.
void ShowOfferReward(BaseRewardAnimationUIItem& item, EventRewardType type, int amount);
// Counts down to the end of an offer. The timer is hidden when there is no end.
void ShowOfferTimer(TimerWidget& timer, DateTime endTime);

}  // namespace StoreRewards
