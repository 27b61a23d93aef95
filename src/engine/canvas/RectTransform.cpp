/*
 * Works out the size and local position of a UI rectangle from its anchors, pivot, anchored
 * position and size delta, relative to the parent's rectangle. Setters store these inputs and mark
 * the rectangle and the rectangles below it as stale; the results are computed when next read,
 * parents first. Changes also mark the layouts they affect, and a position written directly is
 * turned back into an anchored position.
 */
#include "engine/canvas/RectTransform.h"

#include <stdexcept>

#include "engine/base/BoundingBox.h"
#include "engine/canvas/Layouts.h"

namespace Engine {

RectTransform& Object::GetRect() const {
  if (RectTransform* rect = _transform->AsRect()) return *rect;
  throw std::logic_error("The object has no RectTransform: " + Path());
}

RectTransform& RectTransform::Of(Object& object) {
  if (RectTransform* rect = object.GetTransform().AsRect()) return *rect;
  object.GetTransform().MarkMoved();  // also marks the children, which the new transform would take for marked
  object.ReplaceTransform(std::make_unique<RectTransform>(object));
  return object.GetRect();
}

std::unique_ptr<Transform> RectTransform::NewForChild(Object& child) const {
  return std::make_unique<RectTransform>(child);
}

void RectTransform::CopyTo(Object& copy) const {
  RectTransform& other = Of(copy);
  other._anchorMin = _anchorMin;
  other._anchorMax = _anchorMax;
  other._pivot = _pivot;
  other._anchoredPosition = _anchoredPosition;
  other._sizeDelta = _sizeDelta;
  // Only z is copied, since x and y follow from the anchors and the anchored position.
  other._position.z = _position.z;
  other._rotation = _rotation;
  other._scale = _scale;
  other.MarkStale();
}

// Returns the parent's rectangle relative to the parent's pivot, which the anchors refer to.
Rect RectTransform::ParentRect() const {
  Transform* parent = Parent();
  const RectTransform* rect = parent ? parent->AsRect() : nullptr;
  return rect ? rect->LocalRect() : Rect();
}

// Finds the point between the two anchors at the pivot's fraction. In a parent from -400 to 400,
// anchors 0 and 1 with pivot 0.5 give 0.
Vec2 RectTransform::AnchorPoint(const Rect& parent) const {
  return parent.Min() + parent.Size() * (_anchorMin + (_anchorMax - _anchorMin) * _pivot);
}

void RectTransform::UpdateIfStale() const {
  if (!_isStale) return;
  _isStale = false;
  const Rect parent = ParentRect();
  // A parent 800 wide, anchors 0 and 1 and a size delta of -80 give a width of 720.
  _size = parent.Size() * (_anchorMax - _anchorMin) + _sizeDelta;
  _position = Vec3(AnchorPoint(parent) + _anchoredPosition, _position.z);
}

void RectTransform::PositionWritten() { _anchoredPosition = Vec2(_position) - AnchorPoint(ParentRect()); }

void RectTransform::MarkStale() {
  // Comes before the early return, so that a rectangle that is already stale still marks its
  // layout.
  if (_isLaidOut) Layouts::Current().Mark(*this);
  if (_isStale) return;
  _isStale = true;
  MarkMoved();
  Object& object = GetObject();
  for (int i = 0; i < object.ChildCount(); ++i)
    if (RectTransform* child = object.Child(i).GetTransform().AsRect()) child->MarkStale();
}

void RectTransform::SizeWritten() {
  MarkStale();
  Transform* parent = Parent();
  RectTransform* rect = parent ? parent->AsRect() : nullptr;
  // The parent's layout may have to arrange its children anew when one of them changes.
  if (rect && rect->_isLaidOut) Layouts::Current().Mark(*rect);
}

void RectTransform::ParentChanged() {
  Layouts::MarkHierarchyChanged();
  MarkStale();
}

void RectTransform::ChildrenChanged() {
  Layouts::MarkHierarchyChanged();
  if (_isLaidOut) Layouts::Current().Mark(*this);
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  if (min == _anchorMin && max == _anchorMax) return;
  _anchorMin = min;
  _anchorMax = max;
  SizeWritten();
}

void RectTransform::SetPivot(Vec2 pivot) {
  if (pivot == _pivot) return;
  _pivot = pivot;
  SizeWritten();
}

void RectTransform::SetSizeDelta(Vec2 delta) {
  if (delta == _sizeDelta) return;
  _sizeDelta = delta;
  SizeWritten();
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
  if (position == _anchoredPosition) return;
  // UpdateIfStale skips a fresh rectangle, so its position must follow now; a stale one gets it
  // there.
  if (!_isStale) _position = Vec3(AnchorPoint(ParentRect()) + position, _position.z);
  _anchoredPosition = position;
  MarkMoved();  // descendants move along but keep their size, so they do not become stale
}

void RectTransform::SetOffsets(Vec2 min, Vec2 max) {
  // The size delta goes first because the next line reads it. Offsets of 40 and -40 with pivot 0.5
  // give a delta of -80 and a position of 0.
  SetSizeDelta(max - min);
  SetAnchoredPosition(min + _sizeDelta * _pivot);
}

void RectTransform::Fill(float left, float bottom, float right, float top) {
  SetAnchors({0, 0}, {1, 1});
  SetOffsets({left, bottom}, {-right, -top});
}

Vec2 RectTransform::Size() const {
  UpdateIfStale();
  return _size;
}

// Solves the size formula of UpdateIfStale for the delta: a width of 300 between anchors 0 and 1
// of an 800 wide parent needs -500.
void RectTransform::SetSize(Vec2 size) { SetSizeDelta(size - ParentRect().Size() * (_anchorMax - _anchorMin)); }

Rect RectTransform::LocalRect() const {
  const Vec2 size = Size(), corner = -size * _pivot;
  return {corner.x, corner.y, size.x, size.y};
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
  const Rect rect = LocalRect();
  const Vec2 min = rect.Min(), max = rect.Max();
  const Matrix& world = ToWorld();
  return {world.Point(min), world.Point({min.x, max.y}), world.Point(max), world.Point({max.x, min.y})};
}

Rect RectTransform::WorldBounds() const {
  BoundingBox box;
  for (const Vec3& corner : WorldCorners()) box.Add(corner);
  return box.ToRect();
}

Vec3 RectTransform::WorldCenter() const { return PointToWorld(LocalRect().Center()); }

void RectTransform::FitOnto(const RectTransform& other) {
  // Goes before the position, because between stretched anchors the anchor point moves with the
  // pivot.
  SetPivot(other.Pivot());
  SetPosition(other.Position());
  SetRotation(other.Rotation());
  const Transform* parent = Parent();
  const Vec3 outer = parent ? parent->WorldScale() : Vec3(1, 1, 1), wished = other.WorldScale();
  const Vec3 signs = other.LocalScale();
  // Divides out the parent's scale, so 2 under a parent scale of 4 becomes 0.5. A parent scale of
  // 0 gives 1 instead of a division by zero.
  const auto part = [](float a, float b, float sign) { return std::copysign(b != 0 ? a / b : 1, sign); };
  SetLocalScale({part(wished.x, outer.x, signs.x), part(wished.y, outer.y, signs.y), part(wished.z, outer.z, signs.z)});
  SetSize(other.Size());
}

}  // namespace Engine
