#include "engine/text/WorldLabel.h"

#include "engine/objects/Transform.h"

namespace Engine {

void WorldLabel::Draw(DrawList& list) {
  const Material& look = MaterialOrDefault(material);
  if (NeedsBuilding(color, look)) Build(color, look);
  DrawParts(list, GetTransform().ToWorld(), color.a, look);
}

Rect WorldLabel::Bounds() const {
  // Letters may overflow the rectangle or be animated, so the bounds have a margin.
  const Vec2 reach = room + Vec2(size, size) * 2;
  return Around({-reach.x / 2, -reach.y / 2, reach.x, reach.y}, GetTransform().ToWorld());
}

void WorldLabel::OnSwitched(bool enabled) {
  if (enabled) ReadTerm();
  Renderer::OnSwitched(enabled);
}

}  // namespace Engine
