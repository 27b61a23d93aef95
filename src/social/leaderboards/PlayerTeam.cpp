#include "social/leaderboards/PlayerTeam.h"

// STAND-IN: the player's team is not known yet.
PlayerTeam GetPlayerTeam() { return {}; }
