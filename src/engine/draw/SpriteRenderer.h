#pragma once
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// Draws one tinted sprite in the world.
class SpriteRenderer : public Renderer {
 public:
  Sprite sprite;
  Color color;

  void Draw(DrawList& list) override;
  Rect Bounds() const override;

 private:
  BOOST_DESCRIBE_CLASS(SpriteRenderer, (Renderer), (sprite, color), (), ())
};

}  // namespace Engine
