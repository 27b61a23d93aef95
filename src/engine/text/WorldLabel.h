#pragma once
#include "engine/draw/Renderer.h"
#include "engine/text/TextBody.h"

namespace Engine {

// Draws a text in the world, centred on its object and sorted with the sprites. Lengths are in world units.
class WorldLabel : public Renderer, public TextBody {
 public:
  WorldLabel() { material = DefaultMaterial(), size = 0.5f, smallestSize = 0.1f, wraps = false; }

  Color color;
  Vec2 room{4, 1};  // the rectangle in which it is aligned

  void Draw(DrawList& list) override;
  Rect Bounds() const override;

 protected:
  Rect Room() const override { return {-room.x / 2, -room.y / 2, room.x, room.y}; }
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(WorldLabel, (Renderer, TextBody), (color, room), (), ())
};

}  // namespace Engine
