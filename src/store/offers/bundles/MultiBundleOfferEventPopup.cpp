/*
 * Draws the saved offer and turns taps into purchase requests. On opening, and again after updates
 * that matter, ArrangeUI reads the saved offer, looks for a fitting item for each bundle and
 * decides whether all are also sold together. A tap goes through OnBuyRequested as a signal, and
 * the result comes back to a callback that closes the popup and shows the rewards. The popup keeps
 * only the id and the number of bought bundles of what it drew, to tell later whether the drawing
 * is out of date.
 */
#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Stack.h"
#include "engine/text/LocalisedText.h"
#include "foundation/signals/OfferSignals.h"
#include "meta/rewards/RewardGrants.h"
#include "store/offers/bundles/MultiBundleOfferEventManager.h"
#include "store/offers/bundles/MultiBundleOfferEventPopupProperties.h"
#include "store/offers/bundles/MultiBundleOfferEventSingleOfferUIItem.h"
#include "store/purchases/StoreRewards.h"
#include "store/purchases/StoreUtils.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/InternetNeededPopup.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace {

using BundleItem = MultiBundleOfferEventSingleOfferUIItem;

// Shows and sells the bundles of the running offer, each alone or all together.
class MultiBundleOfferEventPopup : public AWindowController<MultiBundleOfferEventPopupProperties> {
 public:
  std::vector<Ref<Engine::Label>> titleTexts;
  Ref<GenericButton> closeButton;
  Ref<TimerWidget> timerWidget;
  Ref<BundleItem> multiBundleOfferEventSingleOfferUIItem_forNoUnlimitedHealth,
      multiBundleOfferEventSingleOfferUIItem_forUnlimitedHealthAndThreeOthers,
      multiBundleOfferEventSingleOfferUIItem_forUnlimitedHealthAndSixOthers;
  Ref<Engine::Label> buyAllBadgeText, buyAllAmountText;
  Ref<GenericButton> buyAllButton;  // its parent is hidden with it
  Ref<Object> frame;
  float frameHeight = 0, frameHeightWithoutBuyAll = 0;
  Ref<Engine::Stack> horizontalLayoutGroup;
  Engine::LocalisedText menuRewardsTitleLocalizedString;
  float twoOfferHorizontalLayoutGroupSpacing = 0, threeOfferHorizontalLayoutGroupSpacing = 0;

  void On_BackgroundClickClose() override {
    AWindowController::On_BackgroundClickClose();
    Manager().OnAutoUIDismissed();
  }

 protected:
  void AddListeners() override {
    closeButton->Clicked.Add(this, [this] {
      Dismiss();
      TallymetricEventHelper::SendClickEvent(GameScreenNames::MultiBundleOfferPopup, ClickButtonNames::ExitButton);
    });
    buyAllButton->Clicked.Add(this, &MultiBundleOfferEventPopup::OnBuyAllClicked);
    for (BundleItem* item : Items()) item->OnBuyRequested.Add(this, &MultiBundleOfferEventPopup::OnBuyRequested);
    Signals::Get<MultiBundleOfferEventDataUpdated>().AddListener(this, &MultiBundleOfferEventPopup::OnOfferUpdated);
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    ArrangeUI();
  }

 private:
  static MultiBundleOfferEventManager& Manager() { return *MultiBundleOfferEventManager::Instance(); }
  static const std::optional<MultiBundleOfferEventData>& Offer() {
    return MultiBundleOfferEventSaveData::multiBundleOfferEventData;
  }

  // The order counts: GetCorrespondingOfferUIItem unpacks the items by position.
  std::array<BundleItem*, 3> Items() const {
    return {multiBundleOfferEventSingleOfferUIItem_forNoUnlimitedHealth.Get(),
            multiBundleOfferEventSingleOfferUIItem_forUnlimitedHealthAndThreeOthers.Get(),
            multiBundleOfferEventSingleOfferUIItem_forUnlimitedHealthAndSixOthers.Get()};
  }

  static bool IsOnSale() { return Manager().CanShowInMainMenu(EventButtonShowType::Normal); }

  void Dismiss() {
    UI_Close();
    Manager().OnAutoUIDismissed();
  }

  void ArrangeUI() {
    // Everything below dereferences Offer() without a test, so it relies on IsOnSale being false
    // when no offer is saved.
    if (!IsOnSale()) return Dismiss();
    _eventId = Offer()->eventId;
    _boughtCount = CountBought();
    for (const Ref<Engine::Label>& title : titleTexts) title->text = Offer()->eventLocalizedName;
    timerWidget->SetWaitUntil(Offer()->endDateTime);
    // All items are hidden first because an active item counts as taken in
    // GetCorrespondingOfferUIItem; without this, a second run would find no room.
    for (BundleItem* item : Items()) item->GetObject().SetActive(false);
    int shown = 0;
    for (const auto& bundle : Offer()->multiBundleOfferEventSingleOfferDatas)
      if (BundleItem* item = GetCorrespondingOfferUIItem(bundle)) {
        item->UpdateView(bundle);
        item->GetObject().SetActive(true);
        ++shown;
      }
    // Only two or three items have a spacing of their own; with one item there is no gap to set.
    horizontalLayoutGroup->spacing = shown == 2   ? twoOfferHorizontalLayoutGroupSpacing
                                     : shown == 3 ? threeOfferHorizontalLayoutGroupSpacing
                                                  : 0;
    const auto& all = Offer()->multiBundleOfferEventBuyAllData;
    // Buying all is offered only while no bundle has been bought alone: with one of three bought,
    // the button goes and the other two are still sold singly.
    const bool isSoldTogether = all && !all->isBought && !Offer()->IsAnySingleOfferBought();
    buyAllButton->GetObject().Parent()->SetActive(isSoldTogether);
    frame->GetRect().SetHeight(isSoldTogether ? frameHeight : frameHeightWithoutBuyAll);
    if (!isSoldTogether) return;
    buyAllBadgeText->text = all->badge;
    buyAllAmountText->text = StoreUtils::GetIAPCostText(all->iapProductMeta);
  }

  // The smallest free item that has room for the bundle, or null.
  BundleItem* GetCorrespondingOfferUIItem(const MultiBundleOfferEventSingleOfferData& bundle) const {
    const auto [withoutHealth, small, large] = Items();
    const auto isFree = [](const BundleItem* item) { return !item->GetObject().IsSetActive(); };
    // A bundle without unlimited health gets the first item whatever its size; if that is taken,
    // it competes for the others by size. UpdateView gives unlimited health and gold labels of
    // their own, so 5 rewards with both leave 3 for the grid and 8 leave 6. A bundle of 9 rewards
    // with unlimited health finds no item and is not shown.
    if (!bundle.HasUnlimitedHealthInRewards() && isFree(withoutHealth)) return withoutHealth;
    if (bundle.rewards.size() <= 5 && isFree(small)) return small;
    return bundle.rewards.size() <= 8 && isFree(large) ? large : nullptr;
  }

  static std::ptrdiff_t CountBought() {
    return std::ranges::count(Offer()->multiBundleOfferEventSingleOfferDatas, true,
                              &MultiBundleOfferEventSingleOfferData::isBought);
  }

  // What is bought is the saved offer, so the popup must not go on showing one that has ended or was replaced, or a
  // bundle as unsold that an earlier purchase has bought.
  void OnOfferUpdated() {
    // During a purchase the popup is left alone, since the callback of that purchase may still
    // have to close it.
    if (!IsVisible() || Manager().IsPurchasing()) return;
    // IsOnSale comes first so that the dereferences after it have an offer. If 1 bundle was bought
    // when the popup was drawn and now 2 are, it is arranged again; an update that changes none of
    // this is ignored.
    if (!IsOnSale() || Offer()->eventId != _eventId || CountBought() != _boughtCount) ArrangeUI();
  }

  void OnBuyRequested(const MultiBundleOfferEventSingleOfferData& bundle) {
    // The rewards are copied because the result may come after the saved offer, and with it the
    // bundle, has changed.
    const auto onResult = [this, rewards = bundle.rewards](bool isSuccess) {
      if (isSuccess) ShowRewards(rewards);
    };
    Signals::Get<RequestMultiBundleOfferEventIAPBuyOperation>().Dispatch(bundle, Properties().popupTriggerSource,
                                                                         {this, onResult});
  }

  void OnBuyAllClicked() {
    if (!MarketingSDK::IsConnectedToInternet()) return ShowInternetNeededPopup();
    if (!Offer() || !Offer()->multiBundleOfferEventBuyAllData) return;
    OnBuyRequested(*Offer()->multiBundleOfferEventBuyAllData);
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MultiBundleOfferPopup, ClickButtonNames::FirstPurchase);
  }

  void ShowRewards(const std::vector<EventTypeAmount>& rewards) {
    // Dismiss is not used here: the manager is handed to ResumeAutoPopups instead of being told of
    // the dismissal right away.
    UI_Close();
    ShowBundle(Game::Common::Utils::GetMenuRewardsDatas(rewards, true),
               StoreRewards::PurchaseLook(MenuRewardsAcquireType::ChestGold, menuRewardsTitleLocalizedString),
               StoreRewards::ResumeAutoPopups(Manager()));
  }

  std::string _eventId;  // of the offer that is shown
  std::ptrdiff_t _boughtCount = 0;

  using Base = AWindowController<MultiBundleOfferEventPopupProperties>;
  BOOST_DESCRIBE_CLASS(MultiBundleOfferEventPopup, (Base),
                       (titleTexts, closeButton, timerWidget,
                        multiBundleOfferEventSingleOfferUIItem_forNoUnlimitedHealth,
                        multiBundleOfferEventSingleOfferUIItem_forUnlimitedHealthAndThreeOthers,
                        multiBundleOfferEventSingleOfferUIItem_forUnlimitedHealthAndSixOthers, buyAllBadgeText,
                        buyAllAmountText, buyAllButton, frame, frameHeight, frameHeightWithoutBuyAll,
                        horizontalLayoutGroup, menuRewardsTitleLocalizedString, twoOfferHorizontalLayoutGroupSpacing,
                        threeOfferHorizontalLayoutGroupSpacing),
                       (), ())
};
ENGINE_COMPONENT(MultiBundleOfferEventPopup);

const ScreenRoute BundleOfferRoute =
    ScreenRoute::Open<RequestShowMultiBundleOfferEventPopup>("MultiBundleOfferEventPopup");

}  // namespace
