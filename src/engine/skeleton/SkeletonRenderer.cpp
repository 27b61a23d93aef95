#include "engine/skeleton/SkeletonRenderer.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/draw/DrawList.h"
#include "engine/objects/Object.h"

namespace Engine {

ENGINE_COMPONENT(SkeletonRenderer);

void SkeletonRenderer::OnSwitched(bool enabled) {
  Renderer::OnSwitched(enabled);
  if (enabled) Prepare();
}

Matrix SkeletonRenderer::Place() const {
  const Vec2 size = scale * UnitsPerPixel();
  return GetTransform().ToWorld() * Matrix{{size.x, 0, 0}, {0, size.y, 0}, {0, 0, 1}, {}};
}

void SkeletonRenderer::Draw(DrawList& list) {
  if (color.a <= 0) return;
  const Matrix place = Place();
  for (const SkeletonPose::Part& part : Parts()) list.Add(part.mesh, place, part.texture.get(), color, material.get());
}

Rect SkeletonRenderer::Bounds() const {
  // This is called just before drawing, so building the parts here is no extra work.
  const auto parts = const_cast<SkeletonRenderer*>(this)->Parts();
  if (parts.empty()) return {GetTransform().Position().x, GetTransform().Position().y, 0, 0};
  Vec2 low{1e9f, 1e9f}, high = -low;
  for (const SkeletonPose::Part& part : parts) {
    const Rect box = part.mesh.Bounds();
    low = {std::min(low.x, box.x), std::min(low.y, box.y)};
    high = {std::max(high.x, box.Max().x), std::max(high.y, box.Max().y)};
  }
  return Around({low.x, low.y, high.x - low.x, high.y - low.y}, Place());
}

}  // namespace Engine
