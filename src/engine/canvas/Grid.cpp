/*
 * Computes a grid's preferred size and places its active children. ContentHeight and Arrange both
 * take their columns from ColumnsFor, so they break rows at the same place. HasChanged compares
 * the settings with a snapshot from its last call.
 */
#include "engine/canvas/Grid.h"

#include <algorithm>

namespace Engine {

bool Grid::HasChanged() {
  const GridFields& now = *this;
  if (now == _built) return false;
  _built = now;
  return true;
}

int Grid::ChildrenShown() const {
  int count = 0;
  for (int i = 0; i < GetObject().ChildCount(); ++i) count += GetObject().Child(i).IsSetActive();
  return count;
}

int Grid::ColumnsFor(int count) const {
  if (columns > 0) return columns;
  const float room = GetRect().Width() - padding.left - padding.right, step = cellSize.x + spacing.x;
  // The last cell needs no gap, so one spacing is added to the room: 320 units with cells of 100
  // and gaps of 10 give 330 / 110 = 3 columns. The result is at least 1, because callers divide by
  // it.
  return std::clamp(step > 0 ? static_cast<int>((room + spacing.x) / step + 1e-3f) : count, 1, std::max(count, 1));
}

float Grid::ContentWidth() {
  const int count = ChildrenShown(), across = std::min(columns > 0 ? columns : count, count);
  return padding.left + padding.right +
         (across > 0 ? static_cast<float>(across) * (cellSize.x + spacing.x) - spacing.x : 0);
}

float Grid::ContentHeight() {
  // Rounds up: 7 children in 3 columns need (7 + 2) / 3 = 3 rows.
  const int count = ChildrenShown(), across = ColumnsFor(count), rows = (count + across - 1) / across;
  return padding.bottom + padding.top +
         (rows > 0 ? static_cast<float>(rows) * (cellSize.y + spacing.y) - spacing.y : 0);
}

void Grid::Arrange() {
  const int count = ChildrenShown(), across = ColumnsFor(count);
  const Rect whole = GetRect().LocalRect();
  const Vec2 step = cellSize + spacing;
  const float width = padding.left + padding.right + static_cast<float>(std::min(across, count)) * step.x - spacing.x;
  // The upper left corner of the block. y points up, so an alignment.y of 1 leaves no free space
  // above.
  const Vec2 corner(whole.x + padding.left + (whole.width - width) * alignment.x,
                    whole.Max().y - padding.top - (whole.height - ContentHeight()) * (1 - alignment.y));
  int cell = 0;
  for (int i = 0; i < GetObject().ChildCount(); ++i) {
    const Object& child = GetObject().Child(i);
    RectTransform* rect = child.GetTransform().AsRect();
    if (!child.IsSetActive() || !rect) continue;
    const Vec2 place(static_cast<float>(cell % across), static_cast<float>(cell / across));
    ++cell;
    rect->SetSize(cellSize);
    const Vec2 low(corner.x + place.x * step.x, corner.y - place.y * step.y - cellSize.y);
    rect->SetLocalPosition(Vec3(low + cellSize * rect->Pivot(), rect->LocalPosition().z));
  }
}

}  // namespace Engine
