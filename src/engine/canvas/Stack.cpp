/*
 * Adds up the sizes of the active children and places them one after another. Arrange derives its
 * free space from ContentLength, so both must skip the same children. HasChanged compares the
 * settings with a stored copy and does not look at the children.
 */
#include "engine/canvas/Stack.h"

#include <algorithm>

namespace Engine {

bool Stack::HasChanged() {
  const StackFields& now = *this;
  if (now == _built) return false;
  _built = now;
  return true;
}

float Stack::ContentLength(bool upwards) const {
  float length = 0;
  int count = 0;
  for (int i = 0; i < GetObject().ChildCount(); ++i) {
    const Object& child = GetObject().Child(i);
    const RectTransform* rect = child.GetTransform().AsRect();
    if (!rect || !child.IsSetActive()) continue;
    const bool isStretched =
        upwards ? rect->AnchorMin().y != rect->AnchorMax().y : rect->AnchorMin().x != rect->AnchorMax().x;
    const float size = upwards ? rect->Height() : rect->Width();
    // Sizes add up along the stack; across it the largest one counts, without stretched children,
    // whose size there follows from the parent.
    if (upwards == isVertical)
      length += size;
    else if (!isStretched)
      length = std::max(length, size);
    ++count;
  }
  if (upwards == isVertical && count > 1) length += spacing * static_cast<float>(count - 1);
  return length + (upwards ? padding.bottom + padding.top : padding.left + padding.right);
}

void Stack::Arrange() {
  const Rect whole = GetRect().LocalRect();
  const Vec2 low = whole.Min() + Vec2(padding.left, padding.bottom),
             high = whole.Max() - Vec2(padding.right, padding.top);
  // Free space is what remains after padding, children and gaps. With 40 free in a column and
  // alignment.y 0.5, the first child starts 20 below the padded top.
  const Vec2 room = high - low, free = whole.Size() - Vec2(ContentWidth(), ContentHeight());

  // Positions are assigned from the left or the top; isReversed only reverses the order of the children.
  float at = isVertical ? high.y - free.y * (1 - alignment.y) : low.x + free.x * alignment.x;
  const int count = GetObject().ChildCount();
  for (int i = 0; i < count; ++i) {
    const Object& child = GetObject().Child(isReversed ? count - 1 - i : i);
    RectTransform* rect = child.GetTransform().AsRect();
    if (!rect || !child.IsSetActive()) continue;
    const Vec2 size = rect->Size(), pivot = rect->Pivot();
    Vec3 place = rect->LocalPosition();
    if (isVertical) {
      // The position is that of the pivot: a child 20 high with pivot.y 0.5 is placed 10 below its
      // upper edge.
      place.y = at - size.y * (1 - pivot.y);
      at -= size.y + spacing;
      if (rect->AnchorMin().x == rect->AnchorMax().x)
        place.x = low.x + (room.x - size.x) * alignment.x + size.x * pivot.x;
    } else {
      place.x = at + size.x * pivot.x;
      at += size.x + spacing;
      if (rect->AnchorMin().y == rect->AnchorMax().y)
        place.y = low.y + (room.y - size.y) * alignment.y + size.y * pivot.y;
    }
    rect->SetLocalPosition(place);
  }
}

}  // namespace Engine
