#pragma once
#include "engine/canvas/Pointer.h"
#include "ui/widgets/controls/GenericButton.h"

// Tells tooltips which button the finger went down on.
class TooltipPointerHandler : public Component, public Engine::PressHandler {
 public:
  void Initialize(GenericButton& button) { _button = button; }
  void OnPointerDown(Engine::PointerEvent&) override;

 private:
  Ref<GenericButton> _button;
  BOOST_DESCRIBE_CLASS(TooltipPointerHandler, (Component), (), (), ())
};

// On the background of the propeller's tooltip: such a touch is not meant for the board.
class PropellerTooltipPointerHandler : public Component, public Engine::PressHandler {
 public:
  void OnPointerDown(Engine::PointerEvent&) override;

 private:
  BOOST_DESCRIBE_CLASS(PropellerTooltipPointerHandler, (Component), (), (), ())
};
