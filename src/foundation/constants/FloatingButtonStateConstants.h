#pragma once
#include "engine/base/Describe.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"

// How the button of an event looks while something waits to be claimed.
struct FloatingButtonStateConstants {
  Engine::Sprite claimStateFloatingButtonSprite;
  std::shared_ptr<Engine::Material> claimStateFloatingButtonFontMaterial;

  BOOST_DESCRIBE_CLASS(FloatingButtonStateConstants, (),
                       (claimStateFloatingButtonSprite, claimStateFloatingButtonFontMaterial), (), ())
};
