#include "engine/device/DebugPanel.h"

#include <algorithm>

namespace Engine {

DebugPanel::Item DebugPanel::Add(const Tracked* owner, const std::string& group, DebugItem item) {
  const Item made = std::make_shared<DebugItem>(std::move(item));
  _entries.push_back({group, owner, owner != nullptr, made});
  return made;
}

DebugPanel::Item DebugPanel::AddLine(const Tracked* owner, const std::string& group, std::string title,
                                     std::string text) {
  return Add(owner, group, {.title = std::move(title), .text = std::move(text)});
}
DebugPanel::Item DebugPanel::AddSwitch(const Tracked* owner, const std::string& group, std::string title,
                                       std::function<bool()> get, std::function<void(bool)> set) {
  return Add(owner, group,
             {.title = std::move(title),
              .get = std::move(get),
              .set = [set = std::move(set)](double value) { set(value != 0); },
              .isSwitch = true});
}
DebugPanel::Item DebugPanel::AddNumber(const Tracked* owner, const std::string& group, std::string title,
                                       std::function<double()> get, std::function<void(double)> set, double step) {
  return Add(owner, group, {.title = std::move(title), .get = std::move(get), .set = std::move(set), .step = step});
}
DebugPanel::Item DebugPanel::AddAction(const Tracked* owner, const std::string& group, std::string title,
                                       Action<> action) {
  return Add(owner, group, {.title = std::move(title), .action = std::move(action)});
}

std::vector<DebugPanel::Group> DebugPanel::Groups() {
  std::erase_if(_entries, [](const Entry& entry) { return entry.IsOwned && !entry.Owner; });
  std::vector<Group> groups;
  for (const Entry& entry : _entries) {
    auto at =
        std::find_if(groups.begin(), groups.end(), [&](const Group& group) { return group.Title == entry.Group; });
    if (at == groups.end()) at = groups.insert(at, {entry.Group, {}});
    at->Items.push_back(entry.What);
  }
  return groups;
}

}  // namespace Engine
