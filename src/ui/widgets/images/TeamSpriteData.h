#pragma once
#include "ui/widgets/images/AdvancedImage.h"

// One badge that a team can choose.
struct TeamSpriteData {
  Engine::Sprite teamSprite;
  AdvancedImage::MirrorMode mirrorMode = AdvancedImage::MirrorMode::None;

  BOOST_DESCRIBE_CLASS(TeamSpriteData, (), (teamSprite, mirrorMode), (), ())
};
