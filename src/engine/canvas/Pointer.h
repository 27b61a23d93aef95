#pragma once
#include "engine/objects/Object.h"

namespace Engine {

class Graphic;

// A touch event for the UI. Positions are in screen coordinates.
struct PointerEvent {
  int finger = 0;
  Vec2 position;
  Vec2 pressPosition;
  Vec2 delta;          // movement since the previous frame
  Ref<Object> target;  // the object that was under the finger when it went down
  bool isDragging = false;

  // Call this in OnBeginDrag to pass the drag to the next ancestor with a DragHandler. Returns false if there is none.
  bool PassOn() { return isPassedOn = canPassOn; }
  bool canPassOn = false, isPassedOn = false;
};

// An interface for pointer down and up events. A component receives an event by deriving from its handler interface.
// The event goes to all such handlers on the topmost touch target or, if it has none, on the nearest ancestor that
// does.
class PressHandler {
 public:
  virtual ~PressHandler() = default;
  virtual void OnPointerDown(PointerEvent&) {}
  virtual void OnPointerUp(PointerEvent&) {}  // also called when a drag on another object takes over
};

// An interface for clicks: down and up on the same object without a drag in between.
class ClickHandler {
 public:
  virtual ~ClickHandler() = default;
  virtual void OnPointerClick(PointerEvent&) = 0;
};

// An interface for drag events.
class DragHandler {
 public:
  virtual ~DragHandler() = default;
  virtual void OnBeforeDrag(PointerEvent&) {}  // the finger went down
  virtual void OnBeginDrag(PointerEvent&) {}
  virtual void OnDrag(PointerEvent&) {}
  virtual void OnEndDrag(PointerEvent&) {}
};

// An interface for mouse wheel events.
class WheelHandler {
 public:
  virtual ~WheelHandler() = default;
  virtual void OnWheel(PointerEvent&, Vec2 notches) = 0;
};

}  // namespace Engine
