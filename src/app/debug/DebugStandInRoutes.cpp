// STAND-IN: the debug screens. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute DebugStandInRoutes[] = {
    ScreenRoute::StandIn<RequestTestHapticPopup>("HapticTestPanel"),
};
