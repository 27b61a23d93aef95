#pragma once
#include "engine/base/Describe.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"

// The sprite and font of an event button while a reward can be claimed.
struct FloatingButtonStateConstants {
  Engine::Sprite claimStateFloatingButtonSprite;
  std::shared_ptr<Engine::Material> claimStateFloatingButtonFontMaterial;

  BOOST_DESCRIBE_CLASS(FloatingButtonStateConstants, (),
                       (claimStateFloatingButtonSprite, claimStateFloatingButtonFontMaterial), (), ())
};
