#pragma once
#include <array>

#include "engine/objects/Object.h"

namespace Engine {

// A rectangle on a canvas. Its corners hold on to two points of the parent's rectangle, so it moves and grows with it.
// What is created below a rectangle has one too. Local points count from the pivot.
class RectTransform : public Transform {
 public:
  using Transform::Transform;
  // The rectangle of an object, which is given one when it has none yet.
  static RectTransform& Of(Object& object);
  RectTransform* AsRect() override { return this; }

  // 0 to 1 within the parent.
  Vec2 AnchorMin() const { return _anchorMin; }
  Vec2 AnchorMax() const { return _anchorMax; }
  void SetAnchorMin(Vec2 anchor) { SetAnchors(anchor, _anchorMax); }
  void SetAnchorMax(Vec2 anchor) { SetAnchors(_anchorMin, anchor); }
  void SetAnchors(Vec2 min, Vec2 max);
  void SetAnchor(Vec2 both) { SetAnchors(both, both); }
  // 0 to 1 within the rectangle itself: what it is placed by, and turned and scaled around.
  Vec2 Pivot() const { return _pivot; }
  void SetPivot(Vec2 pivot);

  // From the anchor to the pivot.
  Vec2 AnchoredPosition() const { return _anchoredPosition; }
  float AnchoredX() const { return _anchoredPosition.x; }
  float AnchoredY() const { return _anchoredPosition.y; }
  void SetAnchoredPosition(Vec2 position);
  void SetAnchoredX(float x) { SetAnchoredPosition({x, _anchoredPosition.y}); }
  void SetAnchoredY(float y) { SetAnchoredPosition({_anchoredPosition.x, y}); }
  // What the size has more than the distance between the anchors.
  Vec2 SizeDelta() const { return _sizeDelta; }
  void SetSizeDelta(Vec2 delta);

  // From each anchor to the corner that holds on to it.
  Vec2 OffsetMin() const { return _anchoredPosition - _sizeDelta * _pivot; }
  Vec2 OffsetMax() const { return OffsetMin() + _sizeDelta; }
  void SetOffsets(Vec2 min, Vec2 max);
  void SetOffsetMin(Vec2 min) { SetOffsets(min, OffsetMax()); }
  void SetOffsetMax(Vec2 max) { SetOffsets(OffsetMin(), max); }

  // The same four distances counted inwards: the margins of a stretched rectangle.
  float Left() const { return OffsetMin().x; }
  float Bottom() const { return OffsetMin().y; }
  float Right() const { return -OffsetMax().x; }
  float Top() const { return -OffsetMax().y; }
  void SetLeft(float left) { SetOffsetMin({left, OffsetMin().y}); }
  void SetBottom(float bottom) { SetOffsetMin({OffsetMin().x, bottom}); }
  void SetRight(float right) { SetOffsetMax({-right, OffsetMax().y}); }
  void SetTop(float top) { SetOffsetMax({OffsetMax().x, -top}); }
  // Fills the parent but for these margins.
  void Fill(float left = 0, float bottom = 0, float right = 0, float top = 0);

  // The size itself; the anchors stay.
  Vec2 Size() const;
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetSize(Vec2 size);
  void SetWidth(float width) { SetSize({width, Height()}); }
  void SetHeight(float height) { SetSize({Width(), height}); }

  Rect LocalRect() const;                   // around the pivot
  std::array<Vec3, 4> WorldCorners() const;  // lower left, upper left, upper right, lower right
  Rect WorldBounds() const;
  Vec3 WorldCenter() const;

  // A point of the screen in this rectangle, through the camera of its canvas.
  Vec2 ScreenToLocal(Vec2 screen) const;
  Vec2 FromOther(const RectTransform& other, Vec2 point) const { return PointToLocal(other.PointToWorld(point)); }
  bool ContainsScreenPoint(Vec2 screen) const { return LocalRect().Contains(ScreenToLocal(screen)); }

  // Lies over the other afterwards: with its pivot, place, rotation, scale and size.
  void FitOnto(const RectTransform& other);

 private:
  friend class Layout;
  friend class Layouts;

  void Settle() const override;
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
  // Worked out when first asked for. What is stale has only stale rectangles below it.
  mutable Vec2 _size;
  mutable bool _isStale = true;
  bool _isLaidOut = false;  // a layout stands on this object
  bool _isMarked = false;   // and will arrange it again
};

}  // namespace Engine
