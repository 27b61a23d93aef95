#pragma once
#include <string>

// What the beginning and the end of a level change for the player. Everything that one of them changes reaches the disk
// together.
class LevelRoad {
 public:
  static bool IsConnectLevel();  // one on which pairs are joined; losing it costs nothing

  static void Start(const std::string& levelId, bool isRetry);
  static void Won();
  static void Lost(bool isPlayerQuitted);
  static void Over();  // a lost or abandoned level counts as finished

  // The game ended in the middle of a level, which is a loss.
  static void TakeActionIfGameIsClosedOrCrashedOnGameplay();
};
