#pragma once
#include <string>
#include <vector>

#include "foundation/Names.h"

namespace Game::Common::Utils {

// Gives the player another name. With `waitBackendResult` it counts only once the backend has accepted it; the answer
// tells whether it did, and whether it was for a word that is not allowed.
void SetUsername(const std::string& username, bool waitBackendResult, const Action<bool, bool>& result = {});

// Offers a text with a link to the game to the player's other applications. The source is the screen it is asked from.
void Invite(const std::string& source);

// Whether this is a build for testers.
bool IsAppTestFlightOrEditor();

}  // namespace Game::Common::Utils
