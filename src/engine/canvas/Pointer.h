#pragma once
#include "engine/objects/Object.h"

namespace Engine {

class Graphic;

// What a finger does to the interface. Places are points of the screen.
struct PointerEvent {
  int finger = 0;
  Vec2 position;
  Vec2 pressPosition;
  Vec2 delta;            // since the frame before
  Ref<Object> target;    // what lay under the finger when it went down
  bool isDragging = false;

  // In OnBeginDrag: gives the drag to the next object further out that takes drags. False when there is none.
  bool PassOn() { return isPassedOn = canPassOn; }
  bool canPassOn = false, isPassedOn = false;
};

// Components take a kind of event by deriving from its handler. It goes to the topmost touch target under the finger, or
// else to the nearest object around it with such a handler, and there to all of them.
class PressHandler {
 public:
  virtual ~PressHandler() = default;
  virtual void OnPointerDown(PointerEvent&) {}
  virtual void OnPointerUp(PointerEvent&) {}  // also when a drag takes the finger over
};

// Down and up on the same object, and no drag between them.
class ClickHandler {
 public:
  virtual ~ClickHandler() = default;
  virtual void OnPointerClick(PointerEvent&) = 0;
};

class DragHandler {
 public:
  virtual ~DragHandler() = default;
  virtual void OnBeforeDrag(PointerEvent&) {}  // the finger went down
  virtual void OnBeginDrag(PointerEvent&) {}
  virtual void OnDrag(PointerEvent&) {}
  virtual void OnEndDrag(PointerEvent&) {}
};

class WheelHandler {
 public:
  virtual ~WheelHandler() = default;
  virtual void OnWheel(PointerEvent&, Vec2 notches) = 0;
};

}  // namespace Engine
