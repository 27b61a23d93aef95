// STAND-IN: the screens of the online races. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/OnlineEventSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute RaceStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowWinstreakEventPopup>("WinstreakEvent_Popup"),
    ScreenRoute::StandIn<RequestShowWinstreakEventInfoPopup>("WinStreakEvent_InfoPopup"),
    ScreenRoute::StandIn<RequestShowWinstreakEventTutorialPopup>("WinStreakEvent_TutorialPanel"),
    ScreenRoute::StandIn<RequestShowLevelRaceEventPopup>("LevelRaceEvent_Popup"),
    ScreenRoute::StandIn<RequestShowLevelRaceEventInfoPopup>("LevelRaceEvent_InfoPopup"),
    ScreenRoute::StandIn<RequestShowLevelRaceEventTutorialPopup>("LevelRaceEvent_TutorialPanel"),
};
