/*
 * Shows one bundle and raises the wish to buy it as an event, leaving the purchase to whoever
 * listens. UpdateView has to run before a tap means anything, since the click handler sends the
 * copy of the bundle stored there. It can run repeatedly on one item, as it hides the grid items
 * first and sets the tick and the button both ways.
 */
#include "store/offers/bundles/MultiBundleOfferEventSingleOfferUIItem.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/utils/DisplayTexts.h"
#include "foundation/utils/RewardKinds.h"
#include "sdk/core/MarketingSDK.h"
#include "store/purchases/StoreUtils.h"
#include "ui/popups/InternetNeededPopup.h"

ENGINE_COMPONENT(MultiBundleOfferEventSingleOfferUIItem);

constexpr int MaxRewardsInOneColumn = 3;

void MultiBundleOfferEventSingleOfferUIItem::OnCreated() {
  buyButton->Clicked.Add(this, [this] {
    if (!MarketingSDK::IsConnectedToInternet()) return ShowInternetNeededPopup();
    OnBuyRequested.Raise(_multiBundleOfferEventSingleOfferData);
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MultiBundleOfferPopup, ClickButtonNames::FirstPurchase);
  });
}

void MultiBundleOfferEventSingleOfferUIItem::UpdateView(const MultiBundleOfferEventSingleOfferData& bundle) {
  _multiBundleOfferEventSingleOfferData = bundle;
  costText->text = StoreUtils::GetIAPCostText(bundle.iapProductMeta);
  for (const auto& item : baseRewardAnimationUIItems) item->GetObject().SetActive(false);
  auto next = baseRewardAnimationUIItems.begin();
  // Unlimited health and gold go to labels and take no grid item; once the items are used up,
  // further rewards are not drawn.
  for (const auto& [type, amount] : bundle.rewards) {
    if (type == EventRewardType::UnlimitedHealthBooster) {
      if (unlimitedHealthAmountText)
        unlimitedHealthAmountText->text = Game::Common::ToDisplayTimeWithMaximumHour(std::chrono::seconds(amount));
    } else if (type == EventRewardType::Gold) {
      goldText->text = Game::Common::ToStoreAmountDisplayString(amount);
    } else if (next != baseRewardAnimationUIItems.end()) {
      BaseRewardAnimationUIItem& item = **next++;
      const bool isTimed = Game::Common::IsTimedReward(type);
      // A timed amount is divided by 60, so 1800 is passed on as 30.
      item.Initialize(type, isTimed ? amount / 60 : amount, isTimed);
      item.ArrangeRewardVisualWithoutBannerDisplayForNonTimedReward();
      item.GetObject().SetActive(true);
    }
  }
  // Counts the grid items in use: 3 stay in one column, 4 make two. Five rewards with unlimited
  // health and gold among them use 3.
  const bool isOneColumn = next - baseRewardAnimationUIItems.begin() <= MaxRewardsInOneColumn;
  rewardGrid->columns = isOneColumn ? 1 : 2;
  rewardGrid->GetTransform().SetLocalScale(isOneColumn ? oneColumnScale : twoColumnScale);
  alreadyBoughtTickGo->SetActive(bundle.isBought);
  buyButton->GetObject().Parent()->SetActive(!bundle.isBought);
}
