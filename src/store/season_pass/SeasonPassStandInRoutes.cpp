// STAND-IN: the season pass screens. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/SeasonPassSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute SeasonPassStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowJourneyPassEventActivatePremiumPopup>("JourneyPassEventPremiumActivatePopup"),
    ScreenRoute::StandIn<RequestShowJourneyPassEventStartPopup>("JourneyPassEventStartPopup"),
    ScreenRoute::StandIn<RequestShowJourneyPassEventCollectPreviousRewardsPopup>(
        "JourneyPassEventCollectPreviousRewardsPopup"),
    ScreenRoute::StandIn<RequestShowJourneyPassEventPremiumRewardsPopup>("JourneyPassEventPremiumRewardsPopup"),
};
