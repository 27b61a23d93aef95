#pragma once
#include <optional>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/RectTransform.h"
#include "engine/data/BoundEvent.h"

namespace Engine {

// Moves its content behind a window, by a finger, a wheel or code. The content may be moved directly too, by its anchored
// position; whoever listens hears of every move.
class ScrollView : public Component, public DragHandler, public WheelHandler {
 public:
  Ref<Object> content;
  Ref<Object> viewport;  // none: the object itself
  bool isHorizontal = false, isVertical = true;
  bool isElastic = true;           // can be pulled beyond its ends and returns
  float elasticity = 0.1f;         // seconds that takes
  bool hasInertia = true;
  float decelerationRate = 0.135f;  // what is left of the velocity after a second
  float wheelStep = 120;           // canvas units a notch

  BoundEvent<Vec2> Scrolled;  // the normalized position, once in each frame that moved it; at once while it is off
  BoundEvent<> DragBegan, DragEnded;

  // 0 = left or bottom, 1 = right or top; beyond them while it is pulled.
  Vec2 NormalizedPosition() const;
  void SetNormalizedPosition(Vec2 position);
  float HorizontalPosition() const { return NormalizedPosition().x; }
  float VerticalPosition() const { return NormalizedPosition().y; }
  void SetHorizontalPosition(float position) { SetNormalized(0, position); }
  void SetVerticalPosition(float position) { SetNormalized(1, position); }

  // Of the content, in canvas units a second; at release that of the finger.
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
  // One direction of the content as the window sees it, at least as long as the window.
  struct Extent {
    float Low, Length, Window, WindowLow;
    float Hidden() const { return Length - Window; }
    // How far it has to move until the window is full again.
    float Gap() const;
  };

  bool Scrolls(int axis) const { return axis == 0 ? isHorizontal : isVertical; }
  Extent ExtentOf(int axis) const;
  void SetNormalized(int axis, float position);
  void MoveBy(Vec2 offset);
  void Glide(float seconds);
  void TellOfMove();
  bool HasMoved() const;
  void AddSample(Vec2 finger);
  Vec2 FingerVelocity() const;

  Vec2 _velocity;
  bool _isHeld = false, _isDragging = false;
  Vec2 _finger, _fingerAtStart, _contentAtStart;
  std::vector<Sample> _samples;
  std::optional<Vec2> _lastPosition;  // that was heard of
  bool _isAtRest = false;  // until something moves it
  std::uint32_t _contentChanges = 0, _windowChanges = 0;
  BOOST_DESCRIBE_CLASS(ScrollView, (Component),
                       (content, viewport, isHorizontal, isVertical, isElastic, elasticity, hasInertia, decelerationRate,
                        wheelStep, Scrolled, DragBegan, DragEnded),
                       (), ())
};

}  // namespace Engine
