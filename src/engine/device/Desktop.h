#pragma once
#include <cstdint>
#include <vector>

#include "engine/base/Life.h"
#include "engine/base/Math.h"

union SDL_Event;

namespace Engine {

class Loop;
class Window;

// Plays the game in a window: hands over what the player does there, and keeps the pace.
class Desktop : public Tracked {
 public:
  Desktop(Loop& loop, Window& window) : _loop(loop), _window(window) {}

  // Until the game ends.
  void Run();
  // One frame of exactly this length, shown for as long; what the player does counts only when it ends the game.
  void StepAlone(float seconds);

 private:
  void ReadEvents(bool waits);
  void Take(const SDL_Event& event);
  bool Write(const SDL_Event& event);  // true when the keyboard took it
  void TakeTouch(const SDL_Event& event);
  int FingerOf(std::int64_t touch);
  Vec2 FromWindow(Vec2 point) const;  // in points of the window, which may be several pixels
  void WaitUntil(double time) const;

  Loop& _loop;
  Window& _window;
  std::vector<std::int64_t> _fingers;  // on a touch screen; the mouse is finger 0
  double _next = 0;
};

}  // namespace Engine
