/*
 * Free functions that act on an image passed by reference: one returns its fill tween, the other
 * sets its sprite and mirroring at once.
 */
#pragma once
#include "engine/tween/Tween.h"
#include "ui/widgets/images/SlicedFilledImage.h"
#include "ui/widgets/images/TeamSpriteData.h"

namespace Game::Common::inline Extensions {

Engine::Tween DOFillAmount(SlicedFilledImage& target, float endValue, float duration);
void UpdateAdvancedImageWithTeamSpriteData(AdvancedImage& image, const TeamSpriteData& data);

}  // namespace Game::Common::inline Extensions
