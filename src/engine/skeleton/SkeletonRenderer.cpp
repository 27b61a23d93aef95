/*
 * Draws the pose's parts in the world and reports the rectangle they cover. Both use Place, which
 * turns skeleton pixels into world units before the object's own transform, so the bounds match
 * the drawing.
 */
#include "engine/skeleton/SkeletonRenderer.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/BoundingBox.h"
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
  // Without parts the bounds shrink to a point at the object's position, as an empty box has no
  // corners to transform.
  if (parts.empty()) return {GetTransform().Position().x, GetTransform().Position().y, 0, 0};
  BoundingBox box;
  for (const SkeletonPose::Part& part : parts) {
    const Rect bounds = part.mesh.Bounds();
    box.Add(bounds.Min());
    box.Add(bounds.Max());
  }
  return Around(box.ToRect(), Place());
}

}  // namespace Engine
