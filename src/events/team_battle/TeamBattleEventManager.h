#pragma once

// Teams that play against each other; there are none yet.
class TeamBattleEventManager {
 public:
  static void CheckUnlock() {}
};
