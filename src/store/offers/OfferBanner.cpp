/*
 * Gives offer banners their common behaviour: a button click runs the subclass's action and is
 * then reported, and a press is announced by signal, which the carousel uses to pause.
 */
#include "store/offers/OfferBanner.h"

#include "analytics/TallymetricEventHelper.h"
#include "foundation/signals/OfferSignals.h"

std::string GetOfferScreenName(OfferPlacementType placement) {
  switch (placement) {
    case OfferPlacementType::NoMoreLivesPopup: return GameScreenNames::NoMoreLives;
    case OfferPlacementType::OutOfMovePopup: return GameScreenNames::OutOfMove;
    case OfferPlacementType::LevelFailPopup: return GameScreenNames::LevelFail;
    case OfferPlacementType::None: break;
  }
  return {};
}

void OfferBanner::OnCreated() {
  activateButton->Clicked.Add(this, [this] {
    OnActivateButtonClicked();
    // The placement is read at the click, so the report names the screen that the banner was last
    // checked for.
    TallymetricEventHelper::SendClickEvent(GetOfferScreenName(OfferPlacementType), ClickButtonNames::FirstPurchase);
  });
}

void OfferBanner::OnPointerDown(Engine::PointerEvent&) { Signals::Get<OfferBannerIsPressed>().Dispatch(); }
