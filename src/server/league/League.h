#pragma once
#include "server/events/Contest.h"

namespace Server {

// The endless league is a Contest of this name. Its points count on the boards of players and of teams.
constexpr const char* League = "endless_league";

}  // namespace Server
