#pragma once

// The player's team; there are none yet.
class TeamManager {
 public:
  static void CheckForUnlock() {}
  static int GetFreeLivesCount() { return 0; }  // STAND-IN: nobody can send lives
};
