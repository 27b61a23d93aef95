#pragma once
#include "engine/base/Event.h"
#include "engine/canvas/Control.h"

namespace Engine {

class Button : public Control, public ClickHandler {
 public:
  Event<> Clicked;

  // As if it was touched.
  virtual void Click() {
    if (IsInteractable()) Clicked.Raise();
  }
  void OnPointerClick(PointerEvent&) override { Click(); }
};

}  // namespace Engine
