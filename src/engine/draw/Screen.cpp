/*
 * Fits the fixed-width game screen into windows of any shape and converts window pixels to screen
 * points.
 */
#include "engine/draw/Screen.h"

namespace Engine {

float Screen::ColumnWidth(Vec2Int window) {
  const Vec2 whole = window;
  return std::min(whole.x, std::round(whole.y * Width / LowestHeight));
}

void Screen::SetWindow(Vec2Int pixels) {
  if (pixels == _window || pixels.x <= 0 || pixels.y <= 0) return;
  _window = pixels;
  const Vec2 whole = pixels;
  const float width = ColumnWidth(pixels);
  _column = {std::floor((whole.x - width) / 2), 0, width, whole.y};
  // For 1920 x 1080 the column is rounded to 608, which alone would give 1918, below the minimum.
  _height = std::max(LowestHeight, Width * whole.y / width);
  Changed.Raise();
}

Vec2 Screen::FromWindow(Vec2 pixel) const {
  return {(pixel.x - _column.x) / _column.width * Width, (1 - pixel.y / _column.height) * _height};
}

}  // namespace Engine
