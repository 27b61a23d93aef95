#pragma once
#include "engine/assets/BoundEvent.h"
#include "engine/canvas/Pointer.h"
#include "foundation/Names.h"

// Raises an event when a drag begins on its object, and passes the drag on to its parents.
class BeginDragDispatcher : public Component, public Engine::DragHandler {
 public:
  Engine::BoundEvent<> OnBeginDragEvent;

  void OnBeginDrag(Engine::PointerEvent& drag) override {
    OnBeginDragEvent.Raise();
    drag.PassOn();
  }

 private:
  BOOST_DESCRIBE_CLASS(BeginDragDispatcher, (Component), (OnBeginDragEvent), (), ())
};
