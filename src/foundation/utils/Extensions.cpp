/*
 * Measures, re-parents and empties objects, and changes single components of a transform. The
 * one-axis setters share one path: they read the whole vector, replace a component through WithX,
 * WithY or WithZ, and write the whole vector back. They keep no state, so two calls for two axes
 * mean two reads and two writes.
 */
#include "foundation/utils/Extensions.h"

#include "engine/draw/Renderer.h"

namespace Brivanta::Utility::GenericUtilities::Extensions {

using Engine::Transform;
using Engine::Vec3;

namespace {
Vec3 WithX(Vec3 v, float x) { return {x, v.y, v.z}; }
Vec3 WithY(Vec3 v, float y) { return {v.x, y, v.z}; }
Vec3 WithZ(Vec3 v, float z) { return {v.x, v.y, z}; }
}  // namespace

Engine::Rect CalculateCumulativeBoundsByRenderer(const Engine::Object& object) {
  // Stays unset until the first renderer, so that an empty rectangle at the origin does not
  // stretch the result.
  std::optional<Engine::Rect> all;
  for (const Engine::Renderer* renderer : object.GetAllInChildren<Engine::Renderer>()) {
    const Engine::Rect bounds = renderer->Bounds();
    if (!all) all = bounds;
    const Engine::Vec2 min{std::min(all->x, bounds.x), std::min(all->y, bounds.y)};
    const Engine::Vec2 max{std::max(all->Max().x, bounds.Max().x), std::max(all->Max().y, bounds.Max().y)};
    // The size is derived from the corners: x 0, width 2 joined with x 3, width 1 gives x 0, width
    // 4.
    all = Engine::Rect{min.x, min.y, max.x - min.x, max.y - min.y};
  }
  // An object without renderers gives a default rectangle.
  return all.value_or(Engine::Rect());
}

void SetParentAndResetTransform(Transform& transform, Engine::Object* parent) {
  transform.GetObject().SetParent(parent, false);
  // The local values are set after the change of parent, so they count from the new parent.
  transform.SetLocalPosition({});
  transform.SetLocalRotation({});
  transform.SetLocalScale(1);
}

void DestroyAllChildren(Transform& transform) {
  const Engine::Object& object = transform.GetObject();
  // Goes from the last child to the first, so the indices still to be visited stay valid even if a
  // destroyed child leaves the list at once.
  for (int i = object.ChildCount(); i-- > 0;) object.Child(i).Destroy();
}

void SetPositionX(Transform& t, float x) { t.SetPosition(WithX(t.Position(), x)); }
void SetPositionY(Transform& t, float y) { t.SetPosition(WithY(t.Position(), y)); }
void SetPositionZ(Transform& t, float z) { t.SetPosition(WithZ(t.Position(), z)); }
void SetLocalPositionX(Transform& t, float x) { t.SetLocalPosition(WithX(t.LocalPosition(), x)); }
void SetLocalPositionY(Transform& t, float y) { t.SetLocalPosition(WithY(t.LocalPosition(), y)); }
void SetLocalPositionZ(Transform& t, float z) { t.SetLocalPosition(WithZ(t.LocalPosition(), z)); }
void SetEulerAnglesX(Transform& t, float x) { t.SetEuler(WithX(t.Euler(), x)); }
void SetEulerAnglesY(Transform& t, float y) { t.SetEuler(WithY(t.Euler(), y)); }
void SetEulerAnglesZ(Transform& t, float z) { t.SetEuler(WithZ(t.Euler(), z)); }
void SetLocalEulerAnglesX(Transform& t, float x) { t.SetLocalEuler(WithX(t.LocalEuler(), x)); }
void SetLocalEulerAnglesY(Transform& t, float y) { t.SetLocalEuler(WithY(t.LocalEuler(), y)); }
void SetLocalEulerAnglesZ(Transform& t, float z) { t.SetLocalEuler(WithZ(t.LocalEuler(), z)); }
void SetLocalScaleX(Transform& t, float x) { t.SetLocalScale(WithX(t.LocalScale(), x)); }
void SetLocalScaleY(Transform& t, float y) { t.SetLocalScale(WithY(t.LocalScale(), y)); }
void SetLocalScaleZ(Transform& t, float z) { t.SetLocalScale(WithZ(t.LocalScale(), z)); }

}  // namespace Brivanta::Utility::GenericUtilities::Extensions
