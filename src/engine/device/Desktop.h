#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Life.h"
#include "engine/base/Math.h"

union SDL_Event;

namespace Engine {

class Loop;
class Window;

// Runs the game in a desktop window: it forwards SDL events to the engine and limits the frame rate.
class Desktop : public Tracked {
 public:
  Desktop(Loop& loop, Window& window) : _loop(loop), _window(window) {}

  // Runs frames until the game quits.
  void Run();
  // Runs one frame of exactly this length, paced in real time. All input except quit is ignored.
  void StepWithoutInput(float seconds);

 private:
  void ReadEvents(bool waits);
  void HandleEvent(const SDL_Event& event);
  bool HandleTextInput(const SDL_Event& event);  // returns true if text input consumed the event
  void Paste(char* text);                        // SDL's, which it frees
  void HandleTouch(const SDL_Event& event);
  int FingerOf(std::int64_t touch);
  Vec2 FromWindow(Vec2 point) const;  // from window points, which may be several pixels each
  void WaitUntil(double time) const;

  Loop& _loop;
  Window& _window;
  std::vector<std::int64_t> _fingers;  // touch screen ids by finger - 1; the mouse is finger 0
  double _next = 0;
};

}  // namespace Engine
