// STAND-IN: the leaderboard screens. Whoever builds one deletes its line here, and the file with the last line.
#include "foundation/signals/LeaderboardSignals.h"
#include "ui/framework/ScreenRoute.h"

const ScreenRoute LeaderboardStandInRoutes[] = {
    // This route must first close "NoNewLevelsYetPopup" and its own popup.
    ScreenRoute::StandIn<RequestShowEndlessLeagueLeaderboardPopup>("EndlessLeagueLeaderboardPopup"),
    ScreenRoute::StandIn<RequestShowEndlessLeagueUnlockPopup>("EndlessLeague_EnterPopUp"),
};
