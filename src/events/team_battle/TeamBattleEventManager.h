#pragma once

// Teams that play against each other; there are none yet.
// STAND-IN: team battles need the backend.
class TeamBattleEventManager {
 public:
  static void CheckUnlock() {}
};
