// STAND-IN: the reward screens. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/RewardSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute RewardStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowRewardEarnPopup>("BaseRewardEarnPopup"),
};
