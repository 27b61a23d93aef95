#include "engine/skeleton/SkeletonRenderer.h"

#include "engine/draw/DrawList.h"
#include "engine/objects/Object.h"

namespace Engine {

void SkeletonRenderer::OnSwitched(bool enabled) {
  Renderer::OnSwitched(enabled);
  if (enabled) Prepare();
}

Matrix SkeletonRenderer::Place() const {
  const Vec2 size = scale * UnitsPerPixel();
  return GetTransform().ToWorld() * Matrix{{size.x, 0, 0}, {0, size.y, 0}, {0, 0, 1}, {}};
}

void SkeletonRenderer::Draw(DrawList& list) {
  const Matrix place = Place();
  for (const SkeletonPose::Part& part : Parts()) list.Add(part.mesh, place, part.texture.get(), color, material.get());
}

Rect SkeletonRenderer::Bounds() const {
  // Asked for just before it is drawn, so building the parts here is no extra work.
  const auto parts = const_cast<SkeletonRenderer*>(this)->Parts();
  if (parts.empty()) return {GetTransform().Position().x, GetTransform().Position().y, 0, 0};
  const Matrix place = Place();
  Vec2 low{1e9f, 1e9f}, high = -low;
  for (const SkeletonPose::Part& part : parts) {
    const Rect box = part.mesh.Bounds();
    for (const Vec2 corner : {box.Min(), box.Max(), Vec2(box.x, box.Max().y), Vec2(box.Max().x, box.y)}) {
      const Vec2 point = place.Point(corner);
      low = {std::min(low.x, point.x), std::min(low.y, point.y)};
      high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace Engine
