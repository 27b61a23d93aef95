// STAND-IN: the reward tooltip of the events.
// Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/RewardSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute EventStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowRewardMiniPopup>("RewardMiniPopup"),
};
