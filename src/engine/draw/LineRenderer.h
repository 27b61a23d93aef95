#pragma once
#include <vector>

#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// Draws a line through two or more points given in local coordinates.
class LineRenderer : public Renderer {
 public:
  std::vector<Vec3> points;
  float width = 0.1f;
  Color color;
  Sprite sprite;  // stretched along the line; without a sprite the line is solid, with round ends

  void Draw(DrawList& list) override;
  Rect Bounds() const override;

 private:
  Mesh _mesh;
  BOOST_DESCRIBE_CLASS(LineRenderer, (Renderer), (points, width, color, sprite), (), ())
};

}  // namespace Engine
