// STAND-IN: the tutorial screens, and the routes of ToggleHighlighterSignal and RequestHideTutorial.
// Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/TutorialSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute TutorialStandInRoutes[] = {
    ScreenRoute::StandIn("HighlighterPanel"),
    ScreenRoute::StandIn<RequestShowTutorial>("TutorialPopup"),
    ScreenRoute::StandIn<RequestShowConnectItemGameModeTutorialPopup>("ConnectItemsGameModeTutorialPopup"),
    ScreenRoute::StandIn<WinStreakTutorialRequested>("WinStreakUnlockTutorialPopup_New"),
    ScreenRoute::StandIn<RequestShowTeamUnlockedPopup>("TeamUnlockedTutorialPopup"),
};
