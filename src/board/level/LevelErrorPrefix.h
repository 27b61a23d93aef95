#pragma once
#include <string>

namespace Game::Common::Utils {

// The prefix of the board's error lines: the level and its remaining moves.
std::string GetLevelInfoForErrorLogging();

}  // namespace Game::Common::Utils
