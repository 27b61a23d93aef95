#pragma once
#include <string>
#include <vector>

namespace Game::Common::Utils {

// Generates a name like a real player's, in a language of the player's region.
std::string GetBotName();
// Generates such a name from a non-empty list of first names.
std::string MakeBotName(const std::vector<std::string>& names);

}  // namespace Game::Common::Utils
