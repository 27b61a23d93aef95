/*
 * Registers the connect-level settings with the remote config and looks up which connect level
 * belongs to a level number.
 */
#include "board/connect_items/ConnectItemsGameModeRemoteSettings.h"

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<ConnectItemsGameModeRemoteSettings> connectItemsRemote;
static const RemoteRange connectRewardRange(ConnectItemsGameModeRemoteSettings::ConnectLevelGoldReward, 0, 1'000'000);

bool ConnectItemsGameModeRemoteSettings::IsGivenLevelAConnectLevel(int levelToCheck, std::string& levelId) {
  levelId.clear();
  if (!ConnectLevelActive || ConnectLevelInfo.empty()) return false;
  for (const std::string_view entry : Engine::Split(ConnectLevelInfo, ',')) {
    // "10_CI1" gives the parts "10" and "CI1", so level 10 gets the id CI1. The first match wins,
    // and an invalid entry is logged and passed over without stopping the search.
    const std::vector<std::string_view> parts = Engine::Split(Engine::Trim(entry), '_');
    const std::optional<int> number = Engine::ParseNumber(parts[0]);
    if (!number || parts.size() < 2 || parts[1].empty()) {
      Engine::Log::Error("ConnectLevelInfo has an invalid entry: \"{}\"", entry);
    } else if (number == levelToCheck) {
      levelId = parts[1];
      return true;
    }
  }
  return false;
}
