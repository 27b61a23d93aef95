#pragma once
#include "engine/canvas/Control.h"
#include "engine/data/BoundEvent.h"

namespace Engine {

class Button : public Control, public ClickHandler {
 public:
  BoundEvent<> Clicked;

  // As if it was touched.
  virtual void Click() {
    if (IsInteractable()) Clicked.Raise();
  }
  void OnPointerClick(PointerEvent&) override { Click(); }

 private:
  BOOST_DESCRIBE_CLASS(Button, (Control), (Clicked, Click), (), ())
};

}  // namespace Engine
