#pragma once

// Runs the battle between teams.
// STAND-IN: team battles need the backend.
class TeamBattleEventManager {
 public:
  static void CheckUnlock() {}
  static int MinTeamSize() { return 0; }  // 0 until the backend has told it
};
