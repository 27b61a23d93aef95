#pragma once
#include "engine/draw/Window.h"
#include "engine/frame/Loop.h"

// Draws the first frames of each screen and one every three seconds, because drawing all would take hours. Without a
// window it only prepares the drawing.
class DrawnFrames : public Engine::Tracked {
 public:
  DrawnFrames();
  // Call it for each new loop once the game has loaded. The window may be null.
  void Attach(Engine::Loop& loop, Engine::Window* window);

 private:
  void EndFrame();

  Engine::Window* _window = nullptr;
  int _frames = 0, _framesToDraw = 0;
};
