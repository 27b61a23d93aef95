#pragma once
#include "engine/base/Describe.h"
#include "engine/draw/Sprite.h"

// The sprite and placement of an additional background image of a level.
struct AdditionalBackgroundImageInformation {
  int layer = 0;
  Engine::Sprite sprite;
  Engine::Vec2 pivot{0.5f, 0.5f}, anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, anchoredPosition, sizeDelta;

  BOOST_DESCRIBE_CLASS(AdditionalBackgroundImageInformation, (),
                       (layer, sprite, pivot, anchorMin, anchorMax, anchoredPosition, sizeDelta), (), ())
};
