/*
 * Turns text into values for debug items and keeps the items in groups. DebugItem::Use parses a
 * text by the item's kind and passes the number to its setter, or runs its command or action;
 * Value goes the other way, from number to text. The panel holds one flat list in the order of
 * adding, and Groups builds the grouped view from it on each call.
 */
#include "engine/device/DebugPanel.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/base/Text.h"

namespace Engine {

namespace {
double ReadSwitch(std::string_view value) {
  if (value.empty() || value == "on" || value == "true" || value == "1") return 1;
  if (value == "off" || value == "false" || value == "0") return 0;
  throw std::runtime_error("takes on or off");
}

double ReadWord(const DebugItem& item, std::string_view value) {
  const auto found = std::find(item.words.begin(), item.words.end(), value);
  if (found != item.words.end()) return static_cast<double>(found - item.words.begin());
  std::string message = "takes one of";
  for (const std::string& word : item.words) message += " " + word;
  throw std::runtime_error(message);
}

double ReadNumber(const DebugItem& item, std::string_view value) {
  std::optional<double> number = ParseNumber<double>(value);
  if (number && !item.isInteger) number = static_cast<float>(*number);  // the limits are floats
  // An empty optional compares less than any number, so a text that did not parse fails the first
  // test and is never dereferenced.
  if (number >= item.min && number <= item.max && (!item.isInteger || *number == std::floor(*number))) return *number;
  throw std::runtime_error(
      item.isInteger
          ? Format("takes a whole number from {} to {}", std::llround(item.min), std::llround(item.max))
          : Format("takes a number from {} to {}", static_cast<float>(item.min), static_cast<float>(item.max)));
}
}  // namespace

std::string DebugItem::Value() const {
  if (!get) return text;
  const double value = get();
  if (isSwitch) return value != 0 ? "on" : "off";
  // Without words the size is 0, so plain numbers fall through. With three words, 2 gives the last
  // one and 3 is shown as a number.
  if (value >= 0 && value < static_cast<double>(words.size())) return words[static_cast<std::size_t>(value)];
  return isInteger ? ToText(std::llround(value)) : ToText(static_cast<float>(value));
}

void DebugItem::Use(std::string_view value) const {
  if (command) return command(std::string(value));
  if (set) return set(isSwitch ? ReadSwitch(value) : words.empty() ? ReadNumber(*this, value) : ReadWord(*this, value));
  if (!value.empty()) throw std::runtime_error("takes no value");
  action();
}

DebugPanel::Item DebugPanel::Add(const Tracked* owner, const std::string& group, DebugItem item) {
  const Item made = std::make_shared<DebugItem>(std::move(item));
  // Whether there was an owner is stored apart, since the reference also reads as null once the
  // owner is destroyed.
  _entries.push_back({group, owner, owner != nullptr, made});
  return made;
}

DebugPanel::Item DebugPanel::Find(std::string_view title) {
  // An entry whose owner is gone is skipped here, as only Groups erases it.
  for (const Entry& entry : _entries)
    if (entry.What->title == title && (!entry.IsOwned || entry.Owner)) return entry.What;
  return nullptr;
}

std::vector<DebugPanel::Group> DebugPanel::Groups() {
  std::erase_if(_entries, [](const Entry& entry) { return entry.IsOwned && !entry.Owner; });
  std::vector<Group> groups;
  for (const Entry& entry : _entries) {
    auto at =
        std::find_if(groups.begin(), groups.end(), [&](const Group& group) { return group.Title == entry.Group; });
    // New groups go to the end, so entries of A, B, A give A with two items, then B.
    if (at == groups.end()) at = groups.insert(at, {entry.Group, {}});
    at->Items.push_back(entry.What);
  }
  return groups;
}

}  // namespace Engine
