#pragma once
#include <string>

#include "server/core/Call.h"

namespace Server {

// Makes a password for a player. Each device has its own, so an older one stays valid.
std::string AddPassword(Call& call, const std::string& playerId);
// Checks a sign-in. The passwords that were used last are kept longest.
bool IsPasswordOf(Call& call, const std::string& playerId, const std::string& password);

}  // namespace Server
