/*
 * Makes a stack of buttons fit its height: folded, the whole column is scaled down, and unfolded,
 * its children continue in further columns at full size. Stack places the children first, and Wrap
 * then moves them from there.
 */
#include "ui/menu/floating/FloatingButtonColumn.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(FloatingButtonColumn);

void FloatingButtonColumn::Arrange() {
  Stack::Arrange();
  const float room = GetRect().Height(), needed = ContentHeight();
  // With a room of 300 and a need of 400 the scale becomes 0.75. A room of 0 would scale the
  // column to nothing, so it does not count as too long.
  const bool isTooLong = needed > room && room > 0;
  GetRect().SetLocalScale(isTooLong && !isUnfolded ? room / needed : 1);
  if (isTooLong && isUnfolded) Wrap();
}

void FloatingButtonColumn::Wrap() {
  const Rect whole = GetRect().LocalRect();
  // A column with its pivot on the left continues to the right, any other to the left.
  const float inwards = GetRect().Pivot().x < 0.5f ? 1 : -1;
  float top = whole.Max().y, shift = 0;
  for (int i = 0; i < GetObject().ChildCount(); ++i) {
    const Object& child = GetObject().Child(i);
    Engine::RectTransform* rect = child.GetTransform().AsRect();
    if (!rect || !child.IsSetActive()) continue;
    const bool isMore = &child == &more->GetObject();  // short, and lost in a column of its own
    // The second test is false at the top of a column, so a button taller than the whole column
    // does not leave an empty one behind.
    if (!isMore && top - rect->Height() < whole.Min().y && top < whole.Max().y) {
      top = whole.Max().y;
      shift += inwards * (whole.width + spacing);
    }
    const Vec3 place = rect->LocalPosition();
    rect->SetLocalPosition({place.x + shift, top - rect->Height() * (1 - rect->Pivot().y), place.z});
    top -= rect->Height() + spacing;
  }
}
