/*
 * Answers which priority a button's manager has, from two JSON texts that can change while the
 * program runs. The parsed entries stay in one table shared by all calls, and a call first
 * compares the texts it was built from with the current ones, then looks the name up.
 */
#include "ui/menu/floating/MainMenuFloatingButtonRemoteSettings.h"

#include <map>

#include "engine/base/Log.h"
#include "engine/data/EnumWords.h"
#include "engine/data/Record.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

namespace {

const RemoteConfigDefinitionClass<MainMenuFloatingButtonRemoteSettings> floatingButtonSettings;

constexpr int DefaultFloatingButtonPriority = 1;

// The parsed priorities with the texts that they came from, so that a first use before the remote values have arrived
// does not pin the defaults.
struct PriorityTable {
  std::string LeftText, RightText;
  std::map<std::string, int> Priorities;

  // An empty text adds no entries, while an unreadable one is replaced by the fallback. The two
  // columns share one map and emplace keeps the first value, so for a name in both the left one
  // counts.
  void Add(const std::string& text, const char* fallback) {
    if (text.empty()) return;
    std::map<std::string, int> entries;
    std::string error;
    if (!Engine::ReadJson(text, entries, error)) {
      Engine::Log::Error("Floating button priorities cannot be read, using the defaults: {}", error);
      Engine::ReadJson(fallback, entries, error);
    }
    for (const auto& [name, priority] : entries)
      if (!Priorities.emplace(name, priority).second)
        Engine::Log::Warning("{} has two floating button priorities", name);
  }
};

}  // namespace

int MainMenuFloatingButtonRemoteSettings::GetFloatingButtonPriority(ManagerIdentifierName managerIdentifierName) {
  static PriorityTable table;
  if (table.LeftText != FloatingOrderLeftPriorities || table.RightText != FloatingOrderRightPriorities) {
    table = {FloatingOrderLeftPriorities, FloatingOrderRightPriorities, {}};
    table.Add(table.LeftText, DefaultLeftPriorities);
    table.Add(table.RightText, DefaultRightPriorities);
  }
  const std::string name = Engine::EnumName(managerIdentifierName);
  if (const auto found = table.Priorities.find(name); found != table.Priorities.end()) return found->second;
  Engine::Log::Warning("No Floating Button Priority Config Priority found for : {}", name);
  // An unlisted name gets 1, which places it ahead of the built-in entries, whose lowest is 10.
  return DefaultFloatingButtonPriority;
}
