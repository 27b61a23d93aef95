// STAND-IN: the team screens. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/TeamSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute TeamStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowTeamEditPopup>("TeamEdit_Popup"),
    ScreenRoute::StandIn<RequestShowTeamLogoSelectionPopup>("TeamLogoSelection_Popup"),
    ScreenRoute::StandIn<RequestShowTeamFreeLivesPopup>("TeamFreeLivesPopup"),
};
