#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/device/DebugPanel.h"
#include "engine/objects/Component.h"
#include "engine/text/Label.h"

namespace Engine {

// What the device itself shows over every game: the text that is being written, and the debug panel. It takes part only
// while one of them is open.
class DeviceOverlay : public Service {
 public:
  explicit DeviceOverlay(Loop& loop);

 private:
  void Step();

  Ref<Object> _root, _keyboard, _panel;
};

// The line above the keyboard. A touch beside it takes the keyboard away.
class KeyboardLine : public Component {
 public:
  Ref<Label> label;

  void Finish();
  void Leave();
  void OnFrame() override;

 private:
  BOOST_DESCRIBE_CLASS(KeyboardLine, (Component), (label, Finish, Leave), (), ())
};

// Shows the items of the debug panel as rows of a list.
class DebugList : public Component {
 public:
  Ref<Object> rows, title, row;  // where they go, and what they are copied from

  void Close();
  void OnFrame() override;

 private:
  void AddRow(const DebugPanel::Item& item);
  static void Press(const DebugItem& item, int way);

  std::vector<DebugPanel::Item> _items;  // in their rows, none for a title
  BOOST_DESCRIBE_CLASS(DebugList, (Component), (rows, title, row, Close), (), ())
};

}  // namespace Engine
