#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/Image.h"

// An image that can show a half or a quarter of a picture mirrored.
class AdvancedImage : public Engine::Image {
 public:
  enum class MirrorMode { None, XAxis, YAxis, BothAxes };
  BOOST_DESCRIBE_NESTED_ENUM(MirrorMode, None, XAxis, YAxis, BothAxes)

  MirrorMode mirrorMode = MirrorMode::None;
  bool scaleSpriteSize = false;
};
