/*
 * Shows the running limited-time offer as an entry of the store and passes a tap on its buy button
 * to the offer's manager through a signal. The entry is visible only when the offer's product key
 * equals its own product. A data update settles the visibility first and then redraws; a change of
 * the product's information only redraws. The manager grants the rewards, so on success the entry
 * just raises its purchase event.
 */
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/OfferSignals.h"
#include "store/offers/limited/LimitedOfferUIHelper.h"
#include "store/offers/limited/LimitedTimeOffersEventManager.h"
#include "store/purchases/StoreRewards.h"
#include "store/purchases/StoreUtils.h"
#include "store/shop/AStoreUIItem.h"
#include "store/shop/BadgeController.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace {

// The running limited-time offer in the store list. It buys through the offer's manager, which also grants.
class LimitedTimeOffersEventStoreItem : public AStoreUIItem {
 public:
  Ref<Engine::Label> titleText, goldAmountText, unlimitedHealthText;
  Ref<TimerWidget> timerWidget;
  Ref<BadgeController> badgeController;
  Ref<Object> unlimitedHealthContainerGo;
  RewardAnimationItems baseRewardAnimationUIItems;

  int SortNumber() const override { return 1; }
  bool AreTimesInSeconds() const override { return true; }
  bool ShouldSaveRewards() const override { return false; }
  bool IsPurchasing() const override { return _isPurchasing; }

  bool IsVisible() const override {
    // IsOfferRunning is asked first, so the offer's data is read only for a running offer.
    return LimitedTimeOffersEventManager::IsOfferRunning() &&
           LimitedTimeOffersEventSaveData::limitedTimeOffersEventData->iapKeyInfo.androidKey == ProductId();
  }

  void OnIAPInfoUpdated() override { Redraw(); }

 protected:
  void OnInitialized() override {
    Signals::Get<LimitedTimeOffersEventDataUpdated>().AddListener(this, [this] {
      CheckVisibility();
      if (IsEnabled()) Redraw();
    });
    Redraw();
  }

  void OnBuyButtonClicked() override {
    if (!IsVisible()) return;
    // The rewards are taken from the offer before the request goes out, because onComplete may run
    // at once and raise OnItemPurchased with this item.
    IAPItemRewards = LimitedTimeOffersEventSaveData::limitedTimeOffersEventData->iapItemRewards;
    const auto onComplete = [this](bool isSuccess) {
      if (isSuccess) OnItemPurchased.Raise(*this);
      _isPurchasing = false;
    };
    Signals::Get<RequestLimitedTimeOffersEventIAPBuyOperation>().Dispatch(PurchaseScreenName, {this, onComplete});
    // The manager is asked instead of setting true: if the request was not taken up or onComplete
    // has already run, a plain true would stay set.
    _isPurchasing = LimitedTimeOffersEventManager::Instance()->IsPurchasing();
  }

 private:
  void Redraw() {
    // Without an available product the old content stays, and OnIAPInfoUpdated tries again.
    if (!IsVisible() || !IAPPurchaseHandler->IsAvailable()) return;
    const LimitedTimeOffersEventData& offer = *LimitedTimeOffersEventSaveData::limitedTimeOffersEventData;
    titleText->text = offer.title;
    badgeController->SetBadge(StoreUtils::GetFirstBadge(ProductData()));
    StoreRewards::ShowOfferTimer(*timerWidget, offer.expireDateTime);
    const bool hasLivesText = LimitedOfferUIHelper::ShowsUnlimitedHealthApart();
    unlimitedHealthContainerGo->SetActive(hasLivesText);
    LimitedOfferUIHelper::FillRewards(*goldAmountText, hasLivesText ? unlimitedHealthText.Get() : nullptr,
                                      baseRewardAnimationUIItems, 2);
  }

  bool _isPurchasing = false;

  BOOST_DESCRIBE_CLASS(LimitedTimeOffersEventStoreItem, (AStoreUIItem),
                       (titleText, timerWidget, badgeController, goldAmountText, unlimitedHealthText,
                        unlimitedHealthContainerGo, baseRewardAnimationUIItems),
                       (), ())
};
ENGINE_COMPONENT(LimitedTimeOffersEventStoreItem);

}  // namespace
