#pragma once
#include "engine/canvas/Image.h"

// A bar that grows with its fill amount and keeps its ends.
class SlicedFilledImage : public Engine::Image {
 public:
  SlicedFilledImage() { type = Engine::ImageType::Sliced; }

 protected:
  Engine::Rect Place() const override;

 private:
  BOOST_DESCRIBE_CLASS(SlicedFilledImage, (Engine::Image), (), (), ())
};
