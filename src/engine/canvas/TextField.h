#pragma once
#include <memory>
#include <string>

#include "engine/assets/BoundEvent.h"
#include "engine/canvas/Control.h"
#include "engine/data/RecordDescription.h"
#include "engine/device/Keyboard.h"
#include "engine/text/Label.h"

namespace Engine {

// A text input field, edited with the device's keyboard.
class TextField : public Control, public ClickHandler {
 public:
  Ref<Label> label;
  Ref<Object> hint;        // the placeholder, shown while the text is empty
  int characterLimit = 0;  // in UTF-16 code units; 0 means no limit
  bool isReadOnly = false;
  bool isSuggestion = false;  // typing replaces the text instead of adding to it, until it has been changed

  BoundEvent<std::string> Changed;   // also raised by SetText
  BoundEvent<std::string> Finished;  // raised when the keyboard closes

  const std::string& Text() const { return _text; }
  void SetText(std::string_view text);

  bool IsWriting() const { return _session != nullptr; }
  void Write();  // starts editing, as a tap does
  void StopWriting();

  void OnEnabled() override { UpdateVisuals(); }
  void OnDisabled() override { StopWriting(); }
  void OnFrame() override;
  void OnPointerClick(PointerEvent&) override { Write(); }

 private:
  void UpdateVisuals();

  std::string _text, _textBefore;
  std::shared_ptr<const KeyboardText> _session;

 public:
  static constexpr Note Notes[] = {{"_text", "text"}};
  BOOST_DESCRIBE_CLASS(TextField, (Control), (label, hint, characterLimit, isReadOnly, Changed, Finished), (), (_text))
};

}  // namespace Engine
