// STAND-IN: the screens of the online races. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/OnlineEventSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute RaceStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowBadgeRaceEventPopup>("BadgeRaceEventPopup"),
    ScreenRoute::StandIn<RequestShowBadgeRaceEventInfoPopup>("BadgeRaceEventInfoPopup"),
};
