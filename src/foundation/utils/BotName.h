#pragma once
#include <string>
#include <vector>

namespace Game::Common::Utils {

// A name such as players give themselves, in a language of the player's region.
std::string GetBotName();
// The same from a list of first names that is not empty.
std::string MakeBotName(const std::vector<std::string>& names);

}  // namespace Game::Common::Utils
