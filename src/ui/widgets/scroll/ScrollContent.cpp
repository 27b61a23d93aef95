/*
 * Lays out a vertical list once, at creation: the first child's size counts for every row, the
 * content gets the height that the rows and margins need, and each child moves to its place.
 */
#include "ui/widgets/scroll/ScrollContent.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(ScrollContent);

void ScrollContent::OnCreated() {
  const Object& object = GetObject();
  const int count = object.ChildCount();
  if (count > 0) {
    const Vec2 size = object.Child(0).GetRect().Size();
    childWidth = size.x;
    childHeight = size.y;
  }
  SetHeight(count);
  for (int i = 0; i < count; ++i) {
    Engine::RectTransform& rect = object.Child(i).GetRect();
    // Centre of row i: with childHeight 100, verticalMargin 10 and topMargin 20, rows 0 and 1 lie
    // at -70 and -180.
    const float center = -HalfChildHeight() - static_cast<float>(i) * (childHeight + verticalMargin) - topMargin;
    const Vec3 place = rect.LocalPosition();
    // The position set here is that of the pivot, so a pivot off the middle shifts it from the
    // centre.
    rect.SetLocalPosition({place.x, center + (rect.Pivot().y - 0.5f) * rect.Height(), place.z});
  }
}

void ScrollContent::SetHeight(int count, float /*halfViewportHeight*/) {
  const auto rows = static_cast<float>(count);
  height = count > 0 ? childHeight * rows + verticalMargin * (rows - 1) + topMargin + bottomMargin : 0;
  GetObject().GetRect().SetHeight(height);
}
