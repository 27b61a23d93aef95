#pragma once
#include <array>

#include "engine/objects/Object.h"

namespace Engine {

// The transform of a UI object: a rectangle whose corners are anchored to two points of the parent's rectangle, so it
// moves and stretches with the parent. New children get a RectTransform too. Local coordinates start at the pivot.
class RectTransform : public Transform {
 public:
  using Transform::Transform;
  // Returns the object's RectTransform, replacing a plain transform with one if necessary.
  static RectTransform& Of(Object& object);
  RectTransform* AsRect() override { return this; }

  // Anchors run from 0 to 1 within the parent's rectangle.
  Vec2 AnchorMin() const { return _anchorMin; }
  Vec2 AnchorMax() const { return _anchorMax; }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchor(Vec2 both) { SetAnchors(both, both); }
  // The point that the rectangle is positioned by, and rotated and scaled around; from 0 to 1 within the rectangle.
  Vec2 Pivot() const { return _pivot; }
  void SetPivot(Vec2 pivot);

  // The offset from the anchor to the pivot.
  Vec2 AnchoredPosition() const { return _anchoredPosition; }
  float AnchoredX() const { return _anchoredPosition.x; }
  float AnchoredY() const { return _anchoredPosition.y; }
  void SetAnchoredPosition(Vec2 position);
  void SetAnchoredX(float x) { SetAnchoredPosition({x, _anchoredPosition.y}); }
  void SetAnchoredY(float y) { SetAnchoredPosition({_anchoredPosition.x, y}); }
  // The size minus the distance between the anchors.
  Vec2 SizeDelta() const { return _sizeDelta; }
  void SetSizeDelta(Vec2 delta);

  // The offset from each anchor to its corner.
  Vec2 OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
  Vec2 OffsetMax() const { return OffsetMin() + _sizeDelta; }
  void SetOffsets(Vec2 min, Vec2 max);
  void SetOffsetMin(Vec2 min) { SetOffsets(min, OffsetMax()); }
  void SetOffsetMax(Vec2 max) { SetOffsets(OffsetMin(), max); }

  // The same four offsets measured inwards: the margins of a stretched rectangle.
  float Left() const { return OffsetMin().x; }
  float Bottom() const { return OffsetMin().y; }
  float Right() const { return -OffsetMax().x; }
  float Top() const { return -OffsetMax().y; }
  void SetLeft(float left) { SetOffsetMin({left, OffsetMin().y}); }
  void SetBottom(float bottom) { SetOffsetMin({OffsetMin().x, bottom}); }
  void SetRight(float right) { SetOffsetMax({-right, OffsetMax().y}); }
  void SetTop(float top) { SetOffsetMax({OffsetMax().x, -top}); }
  // Stretches the rectangle over its parent with these margins.
  void Fill(float left = 0, float bottom = 0, float right = 0, float top = 0);

  // The actual size. Setting it does not change the anchors.
  Vec2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetSize({width, Height()}); }
  void SetHeight(float height) { SetSize({Width(), height}); }

  Rect LocalRect() const;                    // relative to the pivot
  std::array<Vec3, 4> WorldCorners() const;  // lower left, upper left, upper right, lower right
  Rect WorldBounds() const;
  Vec3 WorldCenter() const;

  // Converts a screen point to local coordinates, using the camera of the canvas.
  Vec2 ScreenToLocal(Vec2 screen) const;
  Vec2 FromOther(const RectTransform& other, Vec2 point) const { return PointToLocal(other.PointToWorld(point)); }
  bool ContainsScreenPoint(Vec2 screen) const { return LocalRect().Contains(ScreenToLocal(screen)); }

  // Takes the other rectangle's pivot, world position, rotation, scale and size, so that it covers it exactly.
  void FitOnto(const RectTransform& other);

 private:
  friend class Layout;
  friend class Layouts;

  void UpdateIfStale() const override;
  void PositionWritten() override;
  void CopyTo(Object& copy) const override;
  void ParentChanged() override;
  void ChildrenChanged() override;
  std::unique_ptr<Transform> NewForChild(Object& child) const override;

  Rect ParentRect() const;
  Vec2 AnchorPoint(const Rect& parent) const;
  void MarkStale();
  void SizeWritten();

  Vec2 _anchorMin{0.5f, 0.5f}, _anchorMax{0.5f, 0.5f}, _pivot{0.5f, 0.5f};
  Vec2 _anchoredPosition, _sizeDelta{100, 100};
  // The size is cached and computed on demand. All descendants of a stale rectangle are stale too.
  mutable Vec2 _size;
  mutable bool _isStale = true;
  bool _isLaidOut = false;  // this object has an enabled layout
  bool _isMarked = false;   // that layout is dirty
};

}  // namespace Engine
