// STAND-IN: the piggy bank screen. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/OfferSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute RetentionStandInRoutes[] = {
    ScreenRoute::StandIn<PiggyBankPopupRequested>("PiggyBankPopup"),
};
