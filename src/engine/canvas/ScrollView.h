#pragma once
#include <optional>
#include <vector>

#include "engine/assets/BoundEvent.h"
#include "engine/base/Describe.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/RectTransform.h"

namespace Engine {

// Scrolls its content within a viewport by drag, mouse wheel or code. Code may also set the content's anchored position
// directly; Scrolled is raised for every kind of movement.
class ScrollView : public Component, public DragHandler, public WheelHandler {
 public:
  Ref<Object> content;
  Ref<Object> viewport;  // null means this object
  bool isHorizontal = false, isVertical = true;
  bool isElastic = true;    // can be dragged past its ends and springs back
  float elasticity = 0.1f;  // time to spring back, in seconds
  bool hasInertia = true;
  float decelerationRate = 0.135f;  // fraction of the velocity that is left after one second
  float wheelStep = 120;            // canvas units per wheel notch

  BoundEvent<Vec2> Scrolled;  // gets the normalized position, once per frame with movement; at once while disabled
  BoundEvent<> DragBegan, DragEnded;

  // 0 is left or bottom, 1 is right or top. The value leaves that range while the content is dragged past an end.
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);
  float HorizontalPosition() const { return NormalizedPosition().x; }
  float VerticalPosition() const { return NormalizedPosition().y; }
  void SetHorizontalPosition(float position) { SetNormalized(0, position); }
  void SetVerticalPosition(float position) { SetNormalized(1, position); }

  // The content's velocity in canvas units per second. On release it is the finger's velocity.
  Vec2 Velocity() const { return _velocity; }
  void SetVelocity(Vec2 velocity) { _velocity = velocity; }
  void Stop() { _velocity = {}; }

  bool IsDragging() const { return _isDragging; }
  RectTransform& Viewport() const;
  RectTransform& Content() const { return content->GetRect(); }
  Vec2 ViewportSize() const { return Viewport().Size(); }
  Vec2 ContentSize() const { return Content().Size(); }

  void OnDisabled() override;
  void OnLate() override;
  void OnBeforeDrag(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnWheel(PointerEvent& event, Vec2 notches) override;

 private:
  struct Sample {
    double Time;
    Vec2 Finger;
  };
  // The content's extent along one axis in viewport coordinates, padded to at least the viewport's length.
  struct Extent {
    float Low, Length, ViewportLength, ViewportLow;
    float Hidden() const { return Length - ViewportLength; }
    // Returns how far the content must move to fill the viewport again.
    float Gap() const;
  };

  bool Scrolls(int axis) const { return axis == 0 ? isHorizontal : isVertical; }
  Extent ExtentOf(int axis) const;
  void SetNormalized(int axis, float position);
  void MoveBy(Vec2 offset);
  void ApplyInertia(float seconds);
  void RaiseScrolledIfMoved();
  bool HasMoved() const;
  void AddSample(Vec2 finger);
  Vec2 FingerVelocity() const;

  Vec2 _velocity;
  bool _isHeld = false, _isDragging = false;
  Vec2 _finger, _fingerAtStart, _contentAtStart;
  std::vector<Sample> _samples;
  std::optional<Vec2> _lastPosition;  // the position last reported through Scrolled
  bool _isAtRest = false;             // skips the inertia update until something moves the content
  std::uint32_t _contentChanges = 0, _viewportChanges = 0;
  BOOST_DESCRIBE_CLASS(ScrollView, (Component),
                       (content, viewport, isHorizontal, isVertical, isElastic, elasticity, hasInertia,
                        decelerationRate, wheelStep, Scrolled, DragBegan, DragEnded),
                       (), ())
};

}  // namespace Engine
