#include "engine/canvas/SizeToContent.h"

#include <algorithm>

#include "engine/canvas/Graphic.h"

namespace Engine {

bool SizeToContent::HasChanged() {
  Graphic* graphic = GetObject().Get<Graphic>();
  if (!graphic) return false;
  const Vec2 wish(graphic->ContentWidth(), graphic->ContentHeight());
  if (wish == _wish) return false;
  _wish = wish;
  return true;
}

void SizeToContent::Arrange() {
  const auto wish = [this](float (ContentSize::*ask)()) {
    float most = -1;
    for (const auto& component : GetObject().Components())
      if (auto* content = dynamic_cast<ContentSize*>(component.get()); content && component->IsEnabled())
        most = std::max(most, (content->*ask)());
    return most;
  };
  // The width first: a text is as high as it breaks into lines.
  if (const float width = fitsWidth ? wish(&ContentSize::ContentWidth) : -1; width >= 0) GetRect().SetWidth(width);
  if (const float height = fitsHeight ? wish(&ContentSize::ContentHeight) : -1; height >= 0) GetRect().SetHeight(height);
}

}  // namespace Engine
