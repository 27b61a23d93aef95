/*
 * Places rectangles one by one on a page of fixed size and does not move them later. Place puts a
 * rectangle into the top left corner of a free area, then cuts it out of each free area that it
 * overlaps. Leftovers that lie inside others are dropped, which keeps the list short.
 */
#include "Packer.h"

#include <algorithm>
#include <tuple>

namespace Atlas {
namespace {

bool Contains(const Area& outer, const Area& inner) {
  return outer.X <= inner.X && outer.Y <= inner.Y && outer.X + outer.Width >= inner.X + inner.Width &&
         outer.Y + outer.Height >= inner.Y + inner.Height;
}

}  // namespace

std::optional<Area> Packer::Place(int width, int height) {
  const Area* best = nullptr;
  for (const Area& area : _free)
    if (area.Width >= width && area.Height >= height &&
        (!best || std::tie(area.Y, area.X) < std::tie(best->Y, best->X)))
      best = &area;
  if (!best) return std::nullopt;
  // A copy, because best points into _free, which is rebuilt below.
  const Area taken{best->X, best->Y, width, height};

  std::vector<Area> split;
  for (const Area& area : _free) {
    int right = area.X + area.Width, bottom = area.Y + area.Height;
    int takenRight = taken.X + width, takenBottom = taken.Y + height;
    if (taken.X >= right || takenRight <= area.X || taken.Y >= bottom || takenBottom <= area.Y) {
      split.push_back(area);
      continue;
    }
    // Each strip keeps the full height or width of its area. Taking 4 x 3 from the corner of 10 x
    // 10 leaves 6 x 10 at the right and 10 x 7 below.
    if (taken.X > area.X) split.push_back({area.X, area.Y, taken.X - area.X, area.Height});
    if (takenRight < right) split.push_back({takenRight, area.Y, right - takenRight, area.Height});
    if (taken.Y > area.Y) split.push_back({area.X, area.Y, area.Width, taken.Y - area.Y});
    if (takenBottom < bottom) split.push_back({area.X, takenBottom, area.Width, bottom - takenBottom});
  }
  _free.clear();
  for (std::size_t i = 0; i < split.size(); ++i) {
    bool covered = false;
    // Of equal areas the first one stays; without the test of the indexes they would remove each
    // other.
    for (std::size_t j = 0; j < split.size() && !covered; ++j)
      covered = i != j && Contains(split[j], split[i]) && (j < i || !Contains(split[i], split[j]));
    if (!covered) _free.push_back(split[i]);
  }
  return taken;
}

}  // namespace Atlas
