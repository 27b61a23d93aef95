/*
 * Keeps the home page button in step with the saved offer and opens the offer's popup on a click.
 * The button shows the time left, or a claim text for an offer without an end. The popup is
 * reached by a signal, so the button holds no reference to it.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/framework/AEventButton.h"
#include "foundation/signals/OfferSignals.h"
#include "sdk/core/util/TimeManager.h"
#include "store/offers/limited/LimitedTimeOffersEventManager.h"
#include "store/offers/limited/LimitedTimeOffersEventPopupProperties.h"
#include "ui/menu/floating/HomePageElement.h"

namespace {

// The limited-time offer's button on the home page.
class LimitedTimeOffersEventButton : public AEventButton {
 public:
  Engine::LocalisedText claimLocalizedString;  // shown in place of the timer when the offer has no end

  IBaseEventManager* BaseEventManager() const override { return LimitedTimeOffersEventManager::Instance().Get(); }

 protected:
  using AEventButton::UpdateView;

  void UpdateView() override {
    const auto& offer = LimitedTimeOffersEventSaveData::limitedTimeOffersEventData;
    if (!offer) return;
    // The popup sets this flag when it first opens, so the sign stays on until then.
    ChangeExclamationSignState(!LimitedTimeOffersEventSaveData::IsPopupEverOpened);
    // NoEndTime marks an offer without an end, so no remaining time is worked out from it.
    if (offer->expireDateTime == NoEndTime)
      UpdateView(claimLocalizedString.Text());
    else
      UpdateView(offer->expireDateTime - TimeManager::GetSystemTime());
  }

  void OnGenericButtonClicked() override {
    // The offer may have been cleared since the button was last drawn.
    if (!LimitedTimeOffersEventSaveData::limitedTimeOffersEventData) return;
    // Hides the sign at once instead of waiting for the next UpdateView.
    ChangeExclamationSignState(false);
    Signals::Get<RequestShowLimitedTimeOffersEventPopup>().Dispatch(
        std::make_shared<LimitedTimeOffersEventPopupProperties>());
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::LimitedTimeOffer);
  }

 private:
  BOOST_DESCRIBE_CLASS(LimitedTimeOffersEventButton, (AEventButton), (claimLocalizedString), (), ())
};
ENGINE_COMPONENT(LimitedTimeOffersEventButton);

const HomePageElement LimitedOfferButton({HomeSlot::RightColumn, "store/LimitedOfferButton"});

}  // namespace
