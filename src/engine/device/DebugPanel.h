#pragma once
#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Format.h"
#include "engine/base/Ref.h"
#include "engine/frame/Loop.h"

namespace Engine {

// One row of the debug panel. A line only shows its text; a number or a switch uses `get` and `set`; an action is a
// button; a command is a button that takes a text.
struct DebugItem {
  std::string title, text;
  std::function<double()> get;
  std::function<void(double)> set;
  double step = 1;  // increment of a number
  double min = std::numeric_limits<double>::lowest(), max = std::numeric_limits<double>::max();
  bool isSwitch = false, isInteger = false;
  std::vector<std::string> words;  // names for the numbers 0, 1, 2 ...
  Action<> action;
  std::function<void(const std::string&)> command;

  bool IsAction() const { return static_cast<bool>(action); }
  bool IsLine() const { return !get && !IsAction() && !command; }
  std::string Value() const;  // shown beside the title

  // Sets the value from a text, or presses the button. Throws std::runtime_error with the accepted values when the
  // text does not fit.
  void Use(std::string_view value) const;
};

// The model of the debug panel: titled groups of lines, switches, numbers and actions, which any code can add. An item
// is removed when its owner is destroyed.
class DebugPanel : public Service {
 public:
  using Service::Service;
  static DebugPanel& Current() { return Loop::Of<DebugPanel>(); }

  using Item = std::shared_ptr<DebugItem>;
  struct Group {
    std::string Title;
    std::vector<Item> Items;
  };

  // The returned item can be changed later, such as its text.
  Item Add(const Tracked* owner, const std::string& group, DebugItem item);

  Item Find(std::string_view title);  // null when there is none
  std::vector<Group> Groups();        // the current groups, in the order in which their first item was added

  bool IsOpen() const { return _isOpen; }
  void SetOpen(bool open) {
    if (std::exchange(_isOpen, open) != open) OpenChanged.Raise(open);
  }
  Event<bool> OpenChanged;

  // The F1 key calls this; it opens the panel only when that is allowed.
  void Toggle() { SetOpen(!_isOpen && IsAllowed); }
  bool IsAllowed = false;

 private:
  struct Entry {
    std::string Group;
    Ref<const Tracked> Owner;
    bool IsOwned;
    Item What;
  };

  std::vector<Entry> _entries;
  bool _isOpen = false;
};

}  // namespace Engine
