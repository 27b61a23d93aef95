#pragma once
#include "engine/canvas/Layout.h"

namespace Engine {

// Gives its object the size that the layout, text or image beside it asks for.
class SizeToContent : public Layout {
 public:
  bool fitsWidth = true, fitsHeight = true;

 protected:
  void Arrange() override;
  bool HasChanged() override;

 private:
  Vec2 _wish;  // of the text or image that it last followed
  BOOST_DESCRIBE_CLASS(SizeToContent, (Layout), (fitsWidth, fitsHeight), (), ())
};

}  // namespace Engine
