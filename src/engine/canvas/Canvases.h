#pragma once
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/frame/Loop.h"

namespace Engine {

// All canvases that are switched on.
class Canvases : public Service {
 public:
  explicit Canvases(Loop& loop);
  static Canvases& Current() { return Loop::Of<Canvases>(); }

  // The topmost touch target under a point of the screen, or none.
  Graphic* Hit(Vec2 screen);

 private:
  friend class Canvas;
  void Place();

  std::vector<Canvas*> _canvases;
  std::vector<const Canvas*> _sorted;
};

}  // namespace Engine
