#pragma once
#include "engine/canvas/Image.h"
#include "foundation/Names.h"

// Marks a placed background picture and holds its drawing order.
class AdditionalBackground : public Component {
 public:
  Engine::Sprite sprite;
  Vec2 position;
  int sortingOrder = 0;
  Vec2 size{100, 100};

  void OnPropertyChanged() const;  // for editors

  BOOST_DESCRIBE_CLASS(AdditionalBackground, (Component), (sprite, position, sortingOrder, size), (), ())
};

// The template that is copied for each additional background of a scene.
class MetaSceneAdditionalBgImage : public Component {
 public:
  Ref<::AdditionalBackground> additionalBackground;
  Ref<Engine::Image> image;

  ::AdditionalBackground& AdditionalBackground() const { return *additionalBackground; }
  Engine::Image& Image() const { return *image; }

  BOOST_DESCRIBE_CLASS(MetaSceneAdditionalBgImage, (Component), (additionalBackground, image), (), ())
};
