// STAND-IN: the screens of the boost events. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/EventSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute BoostStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowTriplePlaneEventPopup>("TriplePlane_Popup"),
    ScreenRoute::StandIn<RequestShowDoubleColorBlasterEventPopup>("DoubleWindmill_Popup"),
};
