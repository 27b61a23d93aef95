/*
 * Presents purchases that have already been granted: the success popup, the rewards after it, and
 * the look of offers. A late purchase first refreshes the counters, then waits for the home
 * screen, and then goes through ShowSuccessPopup, which may wait again for the menu rewards. The
 * reward display runs only as the popup's close action.
 */
#include "store/purchases/StoreRewards.h"

#include "engine/objects/Routine.h"
#include "engine/tween/Tweens.h"
#include "events/framework/EventSystemController.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "foundation/utils/RewardKinds.h"
#include "foundation/utils/StaticOwner.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/RewardGrants.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"
#include "store/purchases/StoreSuccessProps.h"
#include "store/purchases/StoreUtils.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace StoreRewards {

void ShowSuccessPopup(const Action<>& closeAction) {
  constexpr float RetryDelay = 0.4f;
  // Checks again every 0.4 seconds until the menu rewards neither hold the input nor are due, so
  // the popup does not open over them.
  if (MenuRewardsManager::HoldsInput() || MenuRewardsManager::AreRewardsDue()) {  // A purchase may be granted late.
    Engine::Tweens::Call(RetryDelay, UIFrameHelper::UIFrame.Get(), [closeAction] { ShowSuccessPopup(closeAction); });
    return;
  }
  Signals::Get<RequestStoreSuccessPopup>().Dispatch(std::make_shared<StoreSuccessProps>(closeAction));
}

void ShowLatePurchase(const Action<>& showRewards) {
  // The rewards are already granted, so the counters are updated at once and not after the wait.
  RefreshCounters();
  Engine::RunTask([showRewards]() -> Engine::Task<> {
    co_await Engine::Until([] { return EventSystemController::IsHomeAtRest(); });
    ShowSuccessPopup(showRewards);
  });
}

void ShowLatePurchase(const MenuRewardsDatas& records, const std::string& title) {
  // The records and the title are captured by value, because the player may confirm long after the
  // caller has returned.
  ShowLatePurchase({StaticOwner(), [=] { ShowBundle(records, PurchaseLook(MenuRewardsAcquireType::Default, title)); }});
}

PopupShowProperties PurchaseLook(MenuRewardsAcquireType acquireType, std::string title, float delay) {
  return {acquireType, std::move(title), "", true, true, delay};
}

Action<> ResumeAutoPopups(IBaseEventManager& manager) {
  // The lambda refers to the manager without owning it, so the manager's Tracked part is passed as
  // the owner of the action.
  return {dynamic_cast<Tracked*>(&manager), [&manager] { Signals::Get<RequestAutoUISequence>().Dispatch(manager); }};
}

void RefreshCounters() {
  Signals::Get<UpdateGoldWidget>().Dispatch();
  Signals::Get<UpdateHealthWidget>().Dispatch();
  // No animation will follow here, so a pending double rewards animation is marked as complete.
  if (DoubleRewardsManager::WillShowAnimation()) DoubleRewardsManager::SetDoubleBoostAnimationComplete();
}

void ShowOfferReward(BaseRewardAnimationUIItem& item, EventRewardType type, int amount) {
  const bool isTimed = Game::Common::IsTimedReward(type);
  // Offers count seconds and the item gets whole minutes: 3600 becomes 60, and 90 becomes 1. Other
  // amounts pass unchanged.
  item.Initialize(type, isTimed ? amount / 60 : amount, isTimed);
  if (!StoreUtils::IsUnlimitedBooster(type) && type != EventRewardType::UnlimitedHealthBooster)
    item.ArrangeRewardVisualWithoutBannerDisplay();
  item.GetObject().SetActive(true);
}

void ShowOfferTimer(TimerWidget& timer, DateTime endTime) {
  // NoEndTime is a marker, and counting down to it would show a meaningless time.
  const bool hasEnd = endTime != NoEndTime;
  timer.GetObject().SetActive(hasEnd);
  if (hasEnd) timer.SetWaitUntil(endTime);
}

}  // namespace StoreRewards
