// STAND-IN: the pages and popups of the main menu.
// Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/MainMenuSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute MenuStandInRoutes[] = {
    ScreenRoute::StandIn("StorePanel"),
    ScreenRoute::StandIn("LeaderBoardsPanel"),
    ScreenRoute::StandIn("TeamPanel"),
    ScreenRoute::StandIn("MainMenuMetaPanel"),
    ScreenRoute::StandIn("NavigationPanel"),
    ScreenRoute::StandIn<RequestMenuOptionsPopup>("MainMenuOptionsPopup"),
    ScreenRoute::StandIn<RequestShowNewsPopup>("News_Popup"),
    ScreenRoute::StandIn<RequestShowRateUsPopup>("RateUs_PopUp"),
};
