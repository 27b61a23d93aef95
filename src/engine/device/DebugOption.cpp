/*
 * Collects the rows of the debug panel in one shared list and later copies them into a panel. Each
 * factory wraps typed callbacks into a DebugItem whose setter takes a double, and the constructor
 * registers that item. AddAllTo then sorts the list by group and adds it as a whole.
 */
#include "engine/device/DebugOption.h"

#include <algorithm>

namespace Engine {

namespace {
struct RegisteredOption {
  std::string Group;
  DebugItem Item;
};

// A static inside the function is made at the first call, so options that are static objects in
// other files can register in whatever order they are initialized.
std::vector<RegisteredOption>& RegisteredOptions() {
  static std::vector<RegisteredOption> options;
  return options;
}
}  // namespace

DebugOption::DebugOption(const char* group, DebugItem item) { RegisteredOptions().push_back({group, std::move(item)}); }

DebugOption DebugOption::Switch(const char* group, const char* name, bool& variable) {
  // Both callbacks refer to the variable itself, so it has to outlive the registered option.
  return Switch(
      group, name, [&variable] { return variable; }, [&variable](bool isOn) { variable = isOn; });
}

DebugOption DebugOption::Switch(const char* group, const char* name, std::function<bool()> get,
                                std::function<void(bool)> set) {
  // Any value but 0 switches it on, 0.5 too.
  return {group, {.title = name, .get = get, .set = [set](double value) { set(value != 0); }, .isSwitch = true}};
}

DebugOption DebugOption::Number(const char* group, const char* name, int min, int max, std::function<int()> get,
                                std::function<void(int)> set, int step) {
  // The cast cuts off the fraction: 2.9 sets 2, and -2.9 sets -2.
  return {group,
          {.title = name,
           .get = get,
           .set = [set](double value) { set(static_cast<int>(value)); },
           .step = static_cast<double>(step),
           .min = static_cast<double>(min),
           .max = static_cast<double>(max),
           .isInteger = true}};
}

DebugOption DebugOption::Real(const char* group, const char* name, float min, float max, float step, float& variable) {
  return Real(
      group, name, min, max, step, [&variable] { return variable; }, [&variable](float value) { variable = value; });
}

DebugOption DebugOption::Real(const char* group, const char* name, float min, float max, float step,
                              std::function<float()> get, std::function<void(float)> set) {
  return {group,
          {.title = name,
           .get = get,
           .set = [set](double value) { set(static_cast<float>(value)); },
           .step = step,
           .min = min,
           .max = max}};
}

DebugOption DebugOption::Choice(const char* group, const char* name, std::vector<std::string> words,
                                std::function<int()> get, std::function<void(int)> set) {
  // Three words give the range 0 to 2. The size becomes a double before 1 is taken off, so an
  // empty list gives -1 and not a huge unsigned number. Members are initialized in order, so the
  // size is read before `words` is moved from.
  return {group,
          {.title = name,
           .get = get,
           .set = [set](double value) { set(static_cast<int>(value)); },
           .min = 0,
           .max = static_cast<double>(words.size()) - 1,
           .isInteger = true,
           .words = std::move(words)}};
}

DebugOption DebugOption::Button(const char* group, const char* name, void (*press)()) {
  return {group, {.title = name, .action = press}};
}

DebugOption DebugOption::Command(const char* group, const char* name, const char* hint,
                                 std::function<void(const std::string&)> run) {
  return {group, {.title = name, .text = hint, .command = std::move(run)}};
}

void DebugOption::Require(bool condition, const char* reason) {
  // The exception leaves the callback before its later lines change anything. NotReady is also a
  // std::runtime_error, which callbacks use to reject a value, so a caller that tells the two
  // apart has to catch NotReady first.
  if (!condition) throw NotReady(reason);
}

void DebugOption::AddAllTo(DebugPanel& panel) {
  // The order of static initialization differs between files, so groups are sorted by name.
  std::vector<RegisteredOption>& options = RegisteredOptions();
  // One title stands for the whole list, because all options are added together and names are
  // unique. It does not matter that sorting may have changed which option is first.
  if (options.empty() || panel.Find(options.front().Item.title)) return;
  // Stable, so options of one group keep the order in which they were registered.
  std::stable_sort(options.begin(), options.end(), [](const auto& a, const auto& b) { return a.Group < b.Group; });
  for (const RegisteredOption& option : options) panel.Add(nullptr, option.Group, option.Item);
}

}  // namespace Engine
