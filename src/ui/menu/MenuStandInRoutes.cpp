// STAND-IN: the pages and popups of the main menu.
// Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/MainMenuSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute MenuStandInRoutes[] = {
    ScreenRoute::StandIn<RequestMenuOptionsPopup>("MainMenuOptionsPopup"),
    ScreenRoute::StandIn<RequestShowNewsPopup>("News_Popup"),
    ScreenRoute::StandIn<RequestShowRateUsPopup>("RateUs_PopUp"),
};
