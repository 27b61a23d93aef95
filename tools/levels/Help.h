#pragma once
#include <string>

namespace Levels {

constexpr int LossesForHelp = 3, MostHelp = 4;

// The text of a level file with other help for players who have lost it several times in a row: the pieces that fall in
// are joined by special ones. No help is 0.
std::string WithHelp(std::string text, int strength);

}  // namespace Levels
