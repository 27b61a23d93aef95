/*
 * Shows the running limited-time offer as a banner and sends its purchase request. CheckForDisplay
 * fills the banner from the saved offer, and an update signal fills it again when the product
 * changes. The purchase itself is done by the listener of the buy signal, which answers through a
 * callback. What follows a purchase uses a copy of the offer, since the saved one is cleared when
 * it is granted.
 */
#include "engine/assets/RegisterComponent.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/OfferSignals.h"
#include "meta/rewards/RewardGrants.h"
#include "store/offers/OfferBanner.h"
#include "store/offers/limited/LimitedOfferUIHelper.h"
#include "store/offers/limited/LimitedTimeOffersEventManager.h"
#include "store/purchases/StoreRewards.h"
#include "store/purchases/StoreUtils.h"

namespace {

// The limited-time offer's banner in the carousel of the level-end screens.
class LimitedTimeOffersBanner : public OfferBanner, public LimitedOfferLayouts {
 public:
  OfferBannersType GetOfferBannersType() const override { return OfferBannersType::LimitedTimeOffer; }
  bool CanBeShown(::OfferPlacementType) override { return LimitedTimeOffersEventManager::IsOfferRunning(); }
  std::string DisplayedProductId() const override { return _displayedOffer.iapKeyInfo.androidKey; }

  void CheckForDisplay(int offeredMoveCount, ::OfferPlacementType placement) override {
    OfferedMoveCount = offeredMoveCount;
    OfferPlacementType = placement;
    // Switched off first, so that a banner left over from an earlier check disappears when the
    // offer has ended. It comes back only after its texts are filled.
    GetObject().SetActive(false);
    if (!CanBeShown(placement)) return;
    ShowSavedOffer();
    GetObject().SetActive(true);
  }

  // The buy button sells the saved offer, so the banner follows it when it is replaced.
  void OnCreated() override {
    OfferBanner::OnCreated();
    Signals::Get<LimitedTimeOffersEventDataUpdated>().AddListener(this, [this] {
      const auto& saved = LimitedTimeOffersEventSaveData::limitedTimeOffersEventData;
      // The signal also comes every second while the offer runs, and once more after it is
      // cleared. Testing for a saved offer and a different product avoids both an empty optional
      // and a needless rebuild.
      if (IsDisplaying() && saved && saved->iapKeyInfo.androidKey != DisplayedProductId()) ShowSavedOffer();
    });
  }

 protected:
  void OnActivateButtonClicked() override {
    const auto onComplete = [this](bool isSuccess) {
      if (!isSuccess) return;
      if (GameStatus::CurrentGameState != GameState::Menu) StoreRewards::RefreshCounters();
      // The offer is captured by value, because the banner may already show the next one when the
      // success popup calls back.
      StoreRewards::ShowSuccessPopup({this, [this, offer = _displayedOffer] { FollowUp(offer); }});
    };
    Signals::Get<RequestLimitedTimeOffersEventIAPBuyOperation>().Dispatch("LimitedTimeOffersBanner",
                                                                          {this, onComplete});
  }

 private:
  void ShowSavedOffer() {
    // Dereferences the optional, so callers have to make sure first that an offer is saved.
    _displayedOffer = *LimitedTimeOffersEventSaveData::limitedTimeOffersEventData;
    titleText->text = _displayedOffer.title;
    descriptionText->text = _displayedOffer.description;
    StoreRewards::ShowOfferTimer(*timerWidget, _displayedOffer.expireDateTime);
    costText->text = StoreUtils::GetIAPCostText(_displayedOffer.iapProductMeta);
    LimitedOfferUIHelper::ArrangeRewards(*this);
  }

  void FollowUp(const LimitedTimeOffersEventData& offer) {
    OnOfferPurchaseCompleted.Raise();
    // The completion event goes out in every game state, but the bundle is shown only in the menu.
    // Elsewhere the counters were refreshed before the success popup.
    if (GameStatus::CurrentGameState != GameState::Menu) return;
    ShowBundle(Game::Common::Utils::GetMenuRewardsDatas(offer.GetRewards(), true),
               StoreRewards::PurchaseLook(MenuRewardsAcquireType::Default, offer.title));
  }

  LimitedTimeOffersEventData _displayedOffer;

  BOOST_DESCRIBE_CLASS(LimitedTimeOffersBanner, (OfferBanner, LimitedOfferLayouts), (), (), ())
};
ENGINE_COMPONENT(LimitedTimeOffersBanner);

}  // namespace
