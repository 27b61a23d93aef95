#pragma once
#include <vector>

#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// A line through two or more points, relative to its object.
class LineRenderer : public Renderer {
 public:
  std::vector<Vec3> points;
  float width = 0.1f;
  Color color;
  Sprite sprite;  // laid along the line; none: plain
  bool hasRoundEnds = true;

  void Draw(DrawList& list) override;
  Rect Bounds() const override;
};

}  // namespace Engine
