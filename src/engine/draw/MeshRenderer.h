#pragma once
#include <memory>

#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// Draws a mesh or, if it has none, a unit square centred on its object.
class MeshRenderer : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;
  Sprite sprite;                     // the image to draw
  std::shared_ptr<Texture> texture;  // used without a sprite; it tiles on a mesh only if `repeats` is set
  Vec2 textureRepeat{1, 1};          // how often the image repeats across the square
  Vec2 textureOffset;
  Color color;

  void Draw(DrawList& list) override;
  Rect Bounds() const override;

 private:
  void BuildTiles();
  void BuildCopy(const Rect& uv);

  Mesh _built;
  BOOST_DESCRIBE_CLASS(MeshRenderer, (Renderer), (sprite, textureRepeat, textureOffset, color), (), ())
};

}  // namespace Engine
