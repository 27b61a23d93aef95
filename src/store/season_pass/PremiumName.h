#pragma once
#include <string>

#include "engine/text/Label.h"

namespace Game::Common::Utils {

// Styles a player's name with the colours of a premium season pass.
void MakeTextForPremiumUser(Engine::Label& text, const std::string& cosmeticKey);

}  // namespace Game::Common::Utils
