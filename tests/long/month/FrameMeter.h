#pragma once
#include <string>
#include <vector>

#include "engine/draw/Window.h"
#include "engine/frame/Loop.h"

// Measures the processor time that the main thread spends in each frame, and keeps the slowest frames. With a window,
// it draws the first frames of each screen and one every three seconds, and measures the drawing apart.
class FrameMeter : public Engine::Tracked {
 public:
  struct Frame {
    double GameMilliseconds = 0, DrawMilliseconds = 0;
    std::string Situation;
  };

  // `describe` says what is going on; it is called after a slow frame.
  explicit FrameMeter(std::function<std::string()> describe);

  // Call it for each new loop once the game has loaded, so that it is the last to run in a frame. The window may be
  // null.
  void Attach(Engine::Loop& loop, Engine::Window* window);
  void Pause();  // what runs until Resume does not count
  void Resume();
  std::string Report() const;

  static double ResidentMegabytes();

 private:
  void BeginFrame();
  void EndFrame();
  void Keep(std::vector<Frame>& slowest, double Frame::*time, Frame frame) const;

  std::function<std::string()> _describe;
  Engine::Window* _window = nullptr;
  double _frameStart = 0, _pauseStart = 0, _allMilliseconds = 0;
  std::int64_t _frames = 0, _drawnFrames = 0, _lateFrames = 0;
  int _framesToDraw = 0;
  std::vector<Frame> _slowestInGame, _slowestInDrawing;
};
