#pragma once

// Which of these levels the player has seen.
struct ConnectItemsGameModeSaveData {
  static bool IsCurrentLevelConnectItemsGameModeLevelPlayed() { return false; }
};
