#pragma once
#include <algorithm>

#include "engine/base/Math.h"

namespace Engine {

// The smallest box around the points that were added. Without a point, its size is negative.
struct BoundingBox {
  Vec2 Low{1e9f, 1e9f}, High{-1e9f, -1e9f};

  void Add(Vec2 point) {
    Low = {std::min(Low.x, point.x), std::min(Low.y, point.y)};
    High = {std::max(High.x, point.x), std::max(High.y, point.y)};
  }
  Rect ToRect() const { return {Low.x, Low.y, High.x - Low.x, High.y - Low.y}; }
};

}  // namespace Engine
