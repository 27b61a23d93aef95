#pragma once
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// Masks renderers that have a MaskMode with the shape of its sprite. With `hasRange` it affects only renderers whose
// layer and order are above the back pair and not above the front pair; otherwise it affects all of them.
class SpriteMask : public Component {
 public:
  Sprite sprite;
  bool hasRange = false;
  SortingLayer backLayer = SortingLayer::Default, frontLayer = SortingLayer::Default;
  int backOrder = 0, frontOrder = 0;

  bool Covers(SortingLayer layer, int order) const;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  Ref<Drawing> _drawing;
  BOOST_DESCRIBE_CLASS(SpriteMask, (Component), (sprite, hasRange, backLayer, frontLayer, backOrder, frontOrder), (),
                       ())
};

}  // namespace Engine
