#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/Image.h"

// An image that can mirror its sprite: the sprite is then the left or upper half, or the upper left quarter, of a
// picture. A simple one shows it as it is.
class AdvancedImage : public Engine::Image {
 public:
  enum class MirrorMode { None, XAxis, YAxis, BothAxes };
  BOOST_DESCRIBE_NESTED_ENUM(MirrorMode, None, XAxis, YAxis, BothAxes)

  MirrorMode mirrorMode = MirrorMode::None;
  float pixelsPerUnitMultiplierX = 1, pixelsPerUnitMultiplierY = 1;  // larger values make borders and tiles smaller
  bool scaleSpriteSize = false;  // the sprite is stretched over its part, whatever the type says of borders and tiles

 protected:
  bool HasChanged() override;
  Engine::Vec2 PictureSize() const override;
  Engine::Spans SpansAlong(int axis, float from, float to) const override;
  float MultiplierAlong(int axis) const override;

 private:
  bool IsMirrored(int axis) const {
    return type != Engine::ImageType::Simple && static_cast<int>(mirrorMode) >> axis & 1;
  }
  struct Fields {
    MirrorMode Mirror = MirrorMode::None;
    float X = 1, Y = 1;
    bool Scales = false;
    bool operator==(const Fields&) const = default;
  } _built;
  BOOST_DESCRIBE_CLASS(AdvancedImage, (Engine::Image),
                       (mirrorMode, pixelsPerUnitMultiplierX, pixelsPerUnitMultiplierY, scaleSpriteSize), (), ())
};
