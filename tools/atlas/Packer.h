#pragma once

#include <optional>
#include <vector>

namespace Atlas {

// A rectangle on a page, in pixels.
struct Area {
  int X = 0, Y = 0, Width = 0, Height = 0;
};

// Packs rectangles into one page. It tracks the maximal free areas, which may overlap, and uses the topmost that fits.
class Packer {
 public:
  Packer(int width, int height) : _free{{0, 0, width, height}} {}

  std::optional<Area> Place(int width, int height);

 private:
  std::vector<Area> _free;
};

}  // namespace Atlas
