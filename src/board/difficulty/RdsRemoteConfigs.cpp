/*
 * Registers the difficulty settings with the remote config and parses the JSON text that overrides
 * expected tries.
 */
#include "board/difficulty/RdsRemoteConfigs.h"

#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<RdsRemoteConfigs> rdsRemote;
static const RemoteRange lastGameCountRange(RdsRemoteConfigs::RdsEffectiveLastGameCount, 0, 1000);

std::optional<SerializedDictionary<std::string, float>> RdsRemoteConfigs::GetRdsExpectedOverrideValues() {
  // An empty text means no override and is not logged, while unreadable text is. LoadExpectedTries
  // gets nullopt in both cases and keeps the component's table.
  if (RdsExpectedOverride.empty()) return std::nullopt;
  SerializedDictionary<std::string, float> values;
  std::string error;
  if (Engine::ReadJson(RdsExpectedOverride, values, error)) return values;
  Engine::Log::Error("RdsExpectedOverride is unreadable: {}", error);
  return std::nullopt;
}
