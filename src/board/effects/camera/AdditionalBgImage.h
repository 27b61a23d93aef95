#pragma once
#include "engine/canvas/Image.h"
#include "foundation/Names.h"

// An extra picture in the background of a level.
class AdditionalBgImage : public Component {
 public:
  Ref<Engine::Image> image;

  Engine::Image& Image() const { return *image; }
  Engine::RectTransform& RectTransform() const { return image->GetRect(); }

  BOOST_DESCRIBE_CLASS(AdditionalBgImage, (Component), (image), (), ())
};
