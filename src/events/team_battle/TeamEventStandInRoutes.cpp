// STAND-IN: the screens of the team events. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/OnlineEventSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute TeamEventStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowTeamBattlePopup>("TeamBattleEventPopup"),
    ScreenRoute::StandIn<RequestShowTeamBattleInfoPopup>("TeamBattleEventInfoPopup"),
};
