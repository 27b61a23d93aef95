#pragma once
#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/frame/Loop.h"

namespace Engine {

// The screen in game units: always 1080 wide, with a height that follows the window's aspect ratio but is at least
// 1920. A wider window shows the game in a column between plain bars.
class Screen : public Service {
 public:
  static constexpr float Width = 1080, ReferenceHeight = 2337.77f, LowestHeight = 1920;

  using Service::Service;
  static Screen& Current() { return Loop::Of<Screen>(); }

  float Height() const { return _height; }
  Vec2 Size() const { return {Width, _height}; }
  Event<> Changed;

  // Until this is called, the screen has the reference aspect ratio.
  void SetWindow(Vec2Int pixels);
  Vec2Int WindowPixels() const { return _window; }
  Rect Column() const { return _column; }  // the game area, in window pixels from the lower left
  static float ColumnWidth(Vec2Int window);
  // Converts a window pixel, measured from the upper left, to a screen point.
  Vec2 FromWindow(Vec2 pixel) const;

 private:
  Vec2Int _window{1080, 2338};
  Rect _column{0, 0, 1080, 2338};
  float _height = ReferenceHeight;
};

}  // namespace Engine
