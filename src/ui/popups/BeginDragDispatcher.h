#pragma once
#include "engine/canvas/Pointer.h"
#include "engine/data/BoundEvent.h"
#include "foundation/Names.h"

// Tells others that a drag has begun on its object, and leaves the drag to whoever stands around it.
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
