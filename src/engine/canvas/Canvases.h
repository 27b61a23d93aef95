#pragma once
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/frame/Loop.h"

namespace Engine {

// Tracks all enabled canvases, keeps them in front of their cameras and hit-tests them.
class Canvases : public Service {
 public:
  explicit Canvases(Loop& loop);
  static Canvases& Current() { return Loop::Of<Canvases>(); }

  // Returns the topmost touch target under a screen point, or null.
  Graphic* Hit(Vec2 screen);

 private:
  friend class Canvas;
  void FitAllToCameras();

  std::vector<Canvas*> _canvases;
  std::vector<const Canvas*> _sorted;
};

}  // namespace Engine
