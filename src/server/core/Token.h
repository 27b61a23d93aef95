#pragma once
#include <optional>
#include <string>

#include "server/core/Store.h"

namespace Server {

constexpr std::chrono::seconds TokenLifetime = std::chrono::hours(1);

// Proves for some time that a player has signed in. The server keeps no list: a token holds the player's id, sealed.
std::string MakeToken(Store& records, const std::string& playerId, Engine::DateTime now);
// Returns nullopt for a forged or expired token, and for a player whom the server does not know.
std::optional<std::string> PlayerOfToken(Store& records, std::string_view token, Engine::DateTime now);

}  // namespace Server
