/*
 * Starts a fill tween on one kind of image and dresses another in a team's badge.
 */
#include "ui/widgets/images/ImageExtensions.h"

#include "engine/canvas/CanvasTweens.h"

namespace Game::Common::inline Extensions {

Engine::Tween DOFillAmount(SlicedFilledImage& target, float endValue, float duration) {
  return Engine::Tweens::Fill(target, Engine::Clamp01(endValue), duration);
}

void UpdateAdvancedImageWithTeamSpriteData(AdvancedImage& image, const TeamSpriteData& data) {
  image.sprite = data.teamSprite;
  // An unmirrored badge is drawn as a simple image, for which a mirror mode left by an earlier
  // badge has no effect.
  if (data.mirrorMode == AdvancedImage::MirrorMode::None) {
    image.type = Engine::ImageType::Simple;
    return;
  }
  image.type = Engine::ImageType::Sliced;
  image.mirrorMode = data.mirrorMode;
  image.scaleSpriteSize = true;
}

}  // namespace Game::Common::inline Extensions
