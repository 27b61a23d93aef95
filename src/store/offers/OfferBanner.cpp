#include "store/offers/OfferBanner.h"

#include "analytics/TallymetricEventHelper.h"
#include "foundation/signals/OfferSignals.h"

std::string GetOfferScreenName(OfferPlacementType placement) {
  switch (placement) {
    case OfferPlacementType::NoMoreLivesPopup: return "no_more_lives";
    case OfferPlacementType::OutOfMovePopup: return "out_of_move";
    case OfferPlacementType::LevelFailPopup: return "level_fail";
    case OfferPlacementType::None: break;
  }
  return {};
}

void OfferBanner::OnCreated() {
  activateButton->Clicked.Add(this, [this] {
    OnActivateButtonClicked();
    TallymetricEventHelper::SendClickEvent(GetOfferScreenName(OfferPlacementType), "first_purchase");
  });
}

void OfferBanner::OnPointerDown(Engine::PointerEvent&) { Signals::Get<OfferBannerIsPressed>().Dispatch(); }
