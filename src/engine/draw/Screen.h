#pragma once
#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/frame/Loop.h"

namespace Engine {

// The screen as the game sees it: 1080 units wide whatever the window, its height following the window's shape but
// never below 1920. A wider window shows the game in a column between quiet strips.
class Screen : public Service {
 public:
  static constexpr float Width = 1080, ReferenceHeight = 2337.77f, LowestHeight = 1920;

  using Service::Service;
  static Screen& Current() { return Loop::Of<Screen>(); }

  float Height() const { return _height; }
  Vec2 Size() const { return {Width, _height}; }
  Event<> Changed;

  // Without a window the screen has the reference shape.
  void SetWindow(Vec2Int pixels);
  Vec2Int WindowPixels() const { return _window; }
  Rect Column() const { return _column; }  // where the game is seen, in pixels of the window from its lower left
  // From a pixel of the window, counted from its upper left, to a point of the screen.
  Vec2 FromWindow(Vec2 pixel) const;

 private:
  Vec2Int _window{1080, 2338};
  Rect _column{0, 0, 1080, 2338};
  float _height = ReferenceHeight;
};

}  // namespace Engine
