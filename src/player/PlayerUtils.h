#pragma once
#include <string>

#include "foundation/Names.h"

namespace Game::Common::Utils {

// Changes the player's name. With `waitBackendResult` it changes only after the backend accepts it. `result` receives
// whether it was changed, and whether it was refused for a banned word.
void SetUsername(const std::string& username, bool waitBackendResult, const Action<bool, bool>& result = {});

// The player's name as the player's own screens show it. Before one is chosen it is "YOU".
std::string ShownUsername();

// Opens the share sheet with an invitation. It tells the way to the game, if there is one: an invite link, or how to
// join the server that the player has joined. `source` is the screen that asked for it.
void Invite(const std::string& source);

// Whether this is a build for testers.
bool IsAppTestFlightOrEditor();

}  // namespace Game::Common::Utils
