#pragma once
#include "ui/widgets/controls/ProfileFrame.h"
#include "ui/widgets/images/ImageExtensions.h"

// Shows a team's logo. An empty id leaves the image as it is.
inline void ShowTeamBadge(AdvancedImage& image, const std::string& teamLogo) {
  if (!teamLogo.empty() && ProfileFrame::FindTeamBadge)
    Game::Common::UpdateAdvancedImageWithTeamSpriteData(image, ProfileFrame::FindTeamBadge(teamLogo));
}
