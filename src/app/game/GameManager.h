#pragma once
#include "app/game/GameState.h"
#include "engine/data/Preferences.h"

// Leads the game from one state to the next.
class GameManager {
 public:
  static inline GameState CurrentGameState = GameState::None;

  static void ResetLevel_TestMethod() {}  // plays the current level from its beginning

  // The build that was installed first; -1 when nobody wrote it down.
  static int InstalledBuildNumber() { return Engine::Preferences::GetInt("Knotwell_InstalledBuildNumber_New", -1); }
};
