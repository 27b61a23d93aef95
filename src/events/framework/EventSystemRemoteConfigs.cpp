/*
 * Turns the remote priority text into a map from manager name to number and answers lookups from
 * it. The first lookup parses the text, and later ones reuse the result until the static reset
 * clears the flag. A manager without an entry gets 2000, which puts it behind all the default
 * entries.
 */
#include "events/framework/EventSystemRemoteConfigs.h"

#include <map>
#include <optional>

#include "engine/data/EnumWords.h"
#include "engine/data/Record.h"
#include "foundation/managers/StaticReset.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

namespace {

constexpr int DefaultManagerPriority = 2000;

bool arePrioritiesParsed = false;
std::optional<std::map<std::string, int>> managerPriorities;  // empty when the remote text is null

const RemoteConfigDefinitionClass<EventSystemRemoteConfigs> EventSystemRemote;
const StaticReset PrioritiesReset([] { arePrioritiesParsed = false; });

}  // namespace

void EventSystemRemoteConfigs::InitializePriorities() {
  arePrioritiesParsed = true;
  managerPriorities.reset();
  std::string error;
  if (Engine::ReadJson(ManagerPriorities, managerPriorities, error)) return;
  Log::Warning("ManagerPriorities cannot be read, using the default: {}", error);
  // Drops whatever the failed read may have left, so that no remote entry mixes with the defaults.
  managerPriorities.reset();
  Engine::ReadJson(DefaultManagerPriorities, managerPriorities, error);
}

int EventSystemRemoteConfigs::GetManagerPriority(ManagerIdentifierName managerIdentifierName) {
  if (!arePrioritiesParsed) InitializePriorities();
  // With a null text all managers share one priority, without a warning.
  if (!managerPriorities) return DefaultManagerPriority;
  const std::string name = Engine::EnumName(managerIdentifierName);
  if (const auto found = managerPriorities->find(name); found != managerPriorities->end()) return found->second;
  Log::Warning("No Remote Config Priority found for : {}", name);
  return DefaultManagerPriority;
}
