// STAND-IN: the panels of a selected super power.
// Whoever builds one deletes its line here, and the file with the last line.
#include "ui/framework/ScreenRoute.h"

const ScreenRoute SuperPowerStandInRoutes[] = {
    ScreenRoute::StandIn("TileBreakerPanel"),
    ScreenRoute::StandIn("RowBreakerPanel"),
    ScreenRoute::StandIn("ColumnBreakerPanel"),
};
