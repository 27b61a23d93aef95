/*
 * Sets the rectangle to the largest size that the enabled ContentSize components of the same
 * object ask for. HasChanged compares the graphic's content size with the one it last saw.
 */
#include "engine/canvas/SizeToContent.h"

#include <algorithm>

#include "engine/canvas/Graphic.h"

namespace Engine {

bool SizeToContent::HasChanged() {
  Graphic* graphic = GetObject().Get<Graphic>();
  if (!graphic) return false;
  const Vec2 preferred(graphic->ContentWidth(), graphic->ContentHeight());
  if (preferred == _preferredSize) return false;
  _preferredSize = preferred;
  return true;
}

void SizeToContent::Arrange() {
  const auto preferred = [this](float (ContentSize::*getSize)()) {
    // -1 means that no component gave a size, and that side is then left alone. A size of 0 is
    // still applied.
    float largest = -1;
    for (const auto& component : GetObject().Components())
      if (auto* content = dynamic_cast<ContentSize*>(component.get()); content && component->IsEnabled())
        largest = std::max(largest, (content->*getSize)());
    return largest;
  };
  // The width is set first, because the height of a text depends on its line breaks.
  if (const float width = fitsWidth ? preferred(&ContentSize::ContentWidth) : -1; width >= 0) GetRect().SetWidth(width);
  if (const float height = fitsHeight ? preferred(&ContentSize::ContentHeight) : -1; height >= 0)
    GetRect().SetHeight(height);
}

}  // namespace Engine
