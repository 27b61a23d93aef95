#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Format.h"
#include "engine/base/Ref.h"
#include "engine/frame/Loop.h"

namespace Engine {

// One thing on the debug panel. A line only shows its text; a number or a switch is read and written through the two
// functions; an action is a button.
struct DebugItem {
  std::string title, text;
  std::function<double()> get;
  std::function<void(double)> set;
  double step = 1;  // of a number
  bool isSwitch = false;
  Action<> action;

  bool IsAction() const { return static_cast<bool>(action); }
  // What the player reads behind the title.
  std::string Value() const { return !get ? text : isSwitch ? (get() != 0 ? "on" : "off") : ToText(get()); }
};

// Titled groups of lines, switches, numbers and actions for those who build and test the game, added from anywhere. An
// item lives as long as its owner.
class DebugPanel : public Service {
 public:
  using Service::Service;
  static DebugPanel& Current() { return Loop::Of<DebugPanel>(); }

  using Item = std::shared_ptr<DebugItem>;
  struct Group {
    std::string Title;
    std::vector<Item> Items;
  };

  // The text may be changed later through what comes back.
  Item AddLine(const Tracked* owner, const std::string& group, std::string title, std::string text);
  Item AddSwitch(const Tracked* owner, const std::string& group, std::string title, std::function<bool()> get,
                 std::function<void(bool)> set);
  Item AddNumber(const Tracked* owner, const std::string& group, std::string title, std::function<double()> get,
                 std::function<void(double)> set, double step = 1);
  Item AddAction(const Tracked* owner, const std::string& group, std::string title, Action<> action);

  std::vector<Group> Groups();  // as they stand now, in the order in which their first item came

  bool IsOpen() const { return _isOpen; }
  void SetOpen(bool open) {
    if (std::exchange(_isOpen, open) != open) OpenChanged.Raise(open);
  }
  Event<bool> OpenChanged;

 private:
  struct Entry {
    std::string Group;
    Ref<const Tracked> Owner;
    bool IsOwned;
    Item What;
  };
  Item Add(const Tracked* owner, const std::string& group, DebugItem item);

  std::vector<Entry> _entries;
  bool _isOpen = false;
};

}  // namespace Engine
