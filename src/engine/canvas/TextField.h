#pragma once
#include <memory>
#include <string>

#include "engine/canvas/Control.h"
#include "engine/data/BoundEvent.h"
#include "engine/data/RecordDescription.h"
#include "engine/device/Keyboard.h"
#include "engine/text/Label.h"

namespace Engine {

// A text that the player can touch and write with the keyboard of the device.
class TextField : public Control, public ClickHandler {
 public:
  Ref<Label> label;
  Ref<Object> hint;        // shown while it is empty
  int characterLimit = 0;  // in 16-bit units; 0: none
  bool isReadOnly = false;

  BoundEvent<std::string> Changed;   // also by code
  BoundEvent<std::string> Finished;  // the keyboard is closed

  const std::string& Text() const { return _text; }
  void SetText(std::string_view text);

  bool IsWriting() const { return _writing != nullptr; }
  void Write();  // as if it was touched
  void StopWriting();

  void OnEnabled() override { Show(); }
  void OnDisabled() override { StopWriting(); }
  void OnFrame() override;
  void OnPointerClick(PointerEvent&) override { Write(); }

 private:
  void Show();

  std::string _text, _textBefore;
  std::shared_ptr<const KeyboardText> _writing;

 public:
  static constexpr Note Notes[] = {{"_text", "text"}};
  BOOST_DESCRIBE_CLASS(TextField, (Control), (label, hint, characterLimit, isReadOnly, Changed, Finished), (), (_text))
};

}  // namespace Engine
