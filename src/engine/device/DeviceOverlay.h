#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/canvas/Pointer.h"
#include "engine/device/DebugPanel.h"
#include "engine/device/Keyboard.h"
#include "engine/objects/Component.h"
#include "engine/text/Label.h"

namespace Engine {

// Shows the device's own UI over the game: the text line, the debug panel, alerts, and the dialogs of the local store
// and ad player. It is active only while one of them is open.
class DeviceOverlay : public Service {
 public:
  explicit DeviceOverlay(Loop& loop);

 private:
  void Step();

  Ref<Object> _root, _keyboard, _panel, _store, _ad, _alert;
};

// Returns whether the back key was pressed, and hides the press from the game.
bool TakeBackKey();

// The line above the keyboard. A touch beside it takes the keyboard away, and presses a button that is there.
class KeyboardLine : public Component, public PressHandler {
 public:
  Ref<Label> label;

  void Finish();
  void Leave();
  void OnFrame() override;
  void OnPointerDown(PointerEvent& event) override;

 private:
  BOOST_DESCRIBE_CLASS(KeyboardLine, (Component), (label, Finish, Leave), (), ())
};

// Shows the items of the debug panel as rows of a list. Tapping a value opens the keyboard for it.
class DebugList : public Component {
 public:
  static constexpr int Order = -10000;  // takes the back key before the game sees it

  Ref<Object> rows, title, row;  // the parent of the rows, and their templates
  Ref<Label> message;            // why the last input was rejected

  void Close();
  void OnFrame() override;

 private:
  void AddRow(const DebugPanel::Item& item);
  void Press(const DebugItem& item, int way);
  void Apply(const DebugItem& item, const std::function<void()>& change);
  void ReadKeyboard();

  std::vector<DebugPanel::Item> _items;  // in their rows, none for a title
  DebugPanel::Item _editedItem;
  std::shared_ptr<const KeyboardText> _editedText;
  BOOST_DESCRIBE_CLASS(DebugList, (Component), (rows, title, row, message, Close), (), ())
};

}  // namespace Engine
