#pragma once
#include "engine/canvas/Image.h"

// A sliced image whose length follows its fill amount without distorting its ends.
class SlicedFilledImage : public Engine::Image {
 public:
  SlicedFilledImage() { type = Engine::ImageType::Sliced; }

 protected:
  Engine::Rect Place() const override;

 private:
  BOOST_DESCRIBE_CLASS(SlicedFilledImage, (Engine::Image), (), (), ())
};
