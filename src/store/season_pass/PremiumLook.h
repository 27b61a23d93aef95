#pragma once
#include "engine/text/Label.h"
#include "ui/widgets/controls/ProfileFrame.h"

// Shows the player as somebody with the premium, for the screens that sell it.
namespace PremiumLook {

void ShowPlayerFrame(ProfileFrame& frame);
void ShowPlayerName(Engine::Label& text);  // in the season's name style

}  // namespace PremiumLook
