// STAND-IN: the store screens. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/StoreSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute StoreStandInRoutes[] = {
    ScreenRoute::StandIn("WaitingForPurchasePopup"),
    ScreenRoute::StandIn<RequestShowStorePopup>("StorePopup"),
    ScreenRoute::StandIn<RequestStoreSuccessPopup>("StoreSuccessPopup"),
    ScreenRoute::StandIn<StoreWarningRequested>("StoreWarningPopup"),
    ScreenRoute::StandIn<RequestPrematurePurchasePopup>("PrematureBoosterInfoPopup"),
};
