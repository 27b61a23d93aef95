#pragma once
#include <string>

#include "engine/canvas/Button.h"
#include "foundation/Names.h"

namespace Brivanta::UI::Widgets {

// The button that all screens use. It shrinks a little while it is pressed.
class GenericButton : public Engine::Button, public Engine::PressHandler {
 public:
  float pressScaleFactor = 0.95f;
  std::string buttonId = "1";  // selects sound and haptic: "1" click, "2" unclick, "3" locked

  static inline Event<std::string> OnGenericButtonClicked;  // the buttonId of every click

  void Click() override;
  void OnPointerDown(Engine::PointerEvent&) override;
  void OnPointerUp(Engine::PointerEvent&) override { RestoreScale(); }
  void OnDisabled() override { RestoreScale(); }

 private:
  void RestoreScale();

  bool _isDown = false;
  Vec3 _scale;  // before the press
  BOOST_DESCRIBE_CLASS(GenericButton, (Engine::Button), (pressScaleFactor, buttonId), (), ())
};

}  // namespace Brivanta::UI::Widgets

using Brivanta::UI::Widgets::GenericButton;
