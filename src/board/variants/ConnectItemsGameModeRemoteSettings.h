#pragma once
#include <string>

// Which levels are played by joining pairs; none as yet.
struct ConnectItemsGameModeRemoteSettings {
  static bool IsGivenLevelAConnectLevel(int /*levelToCheck*/, std::string& levelId) {
    levelId.clear();
    return false;
  }
};
