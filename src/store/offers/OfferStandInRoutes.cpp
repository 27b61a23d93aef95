// STAND-IN: the offer screens. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/OfferSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute OfferStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowMultiBundleOfferEventPopup>("MultiBundleOfferEventPopup"),
    ScreenRoute::StandIn<RequestShowChainRewardsEventPopup>("ChainRewardsEventPopup"),
};
