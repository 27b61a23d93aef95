#pragma once
#include <memory>

#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// Draws a mesh, or, without one, a square of one unit around its object.
class MeshRenderer : public Renderer {
 public:
  std::shared_ptr<Mesh> mesh;
  Sprite sprite;                     // its picture
  std::shared_ptr<Texture> texture;  // or a whole texture, which repeats on a mesh only if it is told to
  Vec2 textureRepeat{1, 1};          // how often the picture fits into the square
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
