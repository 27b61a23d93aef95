#pragma once
#include "engine/canvas/Layout.h"

namespace Engine {

// Resizes its object to the preferred size of the layout, text or image on the same object.
class SizeToContent : public Layout {
 public:
  bool fitsWidth = true, fitsHeight = true;

 protected:
  void Arrange() override;
  bool HasChanged() override;

 private:
  Vec2 _preferredSize;  // the last seen preferred size of the graphic
  BOOST_DESCRIBE_CLASS(SizeToContent, (Layout), (fitsWidth, fitsHeight), (), ())
};

}  // namespace Engine
