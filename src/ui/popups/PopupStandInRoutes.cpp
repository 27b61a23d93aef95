// STAND-IN: the general popups. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute PopupStandInRoutes[] = {
    ScreenRoute::StandIn<RequestShowDoubleBoosterTooltip>("DoubleBoosterTooltip"),
    ScreenRoute::StandIn<RequestShowHintLoadingWindow>("HintLoadingWindow"),
};
