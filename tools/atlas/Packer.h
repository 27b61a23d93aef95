#pragma once

#include <optional>
#include <vector>

namespace Atlas {

struct Area {
  int X = 0, Y = 0, Width = 0, Height = 0;
};

// Fills one page: remembers the largest free areas, which may overlap, and takes the topmost that fits.
class Packer {
 public:
  Packer(int width, int height) : _free{{0, 0, width, height}} {}

  std::optional<Area> Place(int width, int height);

 private:
  std::vector<Area> _free;
};

}  // namespace Atlas
