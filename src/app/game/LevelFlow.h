#pragma once
#include <string>

// Updates the player's data when a level starts and ends. The changes of each step are saved in one transaction.
class LevelFlow {
 public:
  static bool IsConnectLevel();  // losing a connect-items level costs no life

  static void Start(const std::string& levelId, bool isRetry);
  static void Won();
  static void Lost(bool isPlayerQuitted);
  static void Over();  // a lost or abandoned level counts as finished

  // Counts it as a loss when the last run of the game ended during a level.
  static void TakeActionIfGameIsClosedOrCrashedOnGameplay();
};
