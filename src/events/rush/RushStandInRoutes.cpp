// STAND-IN: the rush event screen. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/EventSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute RushStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowRushEventPopup>("RushEventPopup"),
};
