/*
 * Shows the time left of the offer of bundles and asks for its popup on a click. The time comes
 * from the saved offer, which the manager keeps up to date. A click sends a signal with new popup
 * properties instead of opening the popup itself, and then reports the click to analytics.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/framework/AEventButton.h"
#include "foundation/signals/OfferSignals.h"
#include "sdk/core/util/TimeManager.h"
#include "store/offers/bundles/MultiBundleOfferEventManager.h"
#include "store/offers/bundles/MultiBundleOfferEventPopupProperties.h"
#include "ui/menu/floating/HomePageElement.h"

namespace {

// The button of the offer of bundles on the home page.
class MultiBundleOfferEventButton : public AEventButton {
 public:
  IBaseEventManager* BaseEventManager() const override { return MultiBundleOfferEventManager::Instance().Get(); }

 protected:
  using AEventButton::UpdateView;

  void UpdateView() override {
    // At 15:30 an offer that ends at 18:00 has 2 h 30 min left; without an offer the view is not
    // updated.
    if (const auto& offer = MultiBundleOfferEventSaveData::multiBundleOfferEventData)
      UpdateView(offer->endDateTime - TimeManager::GetSystemTime());
  }

  void OnGenericButtonClicked() override {
    if (!MultiBundleOfferEventSaveData::multiBundleOfferEventData) return;
    Signals::Get<RequestShowMultiBundleOfferEventPopup>().Dispatch(
        std::make_shared<MultiBundleOfferEventPopupProperties>());
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::MultiBundleOffer);
  }

 private:
  BOOST_DESCRIBE_CLASS(MultiBundleOfferEventButton, (AEventButton), (), (), ())
};
ENGINE_COMPONENT(MultiBundleOfferEventButton);

const HomePageElement BundleOfferButton({HomeSlot::RightColumn, "store/BundleOfferButton"});

}  // namespace
