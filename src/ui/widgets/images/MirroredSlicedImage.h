#pragma once
#include "ui/widgets/images/AdvancedImage.h"

// A frame or plate whose sprite is its left half.
class MirroredSlicedImage : public AdvancedImage {
 public:
  MirroredSlicedImage() {
    type = Engine::ImageType::Sliced;
    mirrorMode = MirrorMode::XAxis;
  }

 private:
  BOOST_DESCRIBE_CLASS(MirroredSlicedImage, (AdvancedImage), (), (), ())
};
