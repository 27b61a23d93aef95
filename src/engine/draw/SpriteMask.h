#pragma once
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// Shows or hides renderers that obey masks, by its sprite: those whose layer and order lie above the back pair and not
// above the front pair. Without a range of its own it counts for all of them.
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
  BOOST_DESCRIBE_CLASS(SpriteMask, (Component), (sprite, hasRange, backLayer, frontLayer, backOrder, frontOrder), (), ())
};

}  // namespace Engine
