#pragma once
#include "engine/assets/BoundEvent.h"
#include "engine/canvas/Control.h"

namespace Engine {

// A control that raises Clicked when it is tapped.
class Button : public Control, public ClickHandler {
 public:
  BoundEvent<> Clicked;

  // Clicks the button from code.
  virtual void Click() {
    if (IsInteractable()) Clicked.Raise();
  }
  void OnPointerClick(PointerEvent&) override { Click(); }

 private:
  BOOST_DESCRIBE_CLASS(Button, (Control), (Clicked, Click), (), ())
};

}  // namespace Engine
