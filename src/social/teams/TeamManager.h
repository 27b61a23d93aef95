#pragma once

// The player's team; there are none yet.
class TeamManager {
 public:
  static void CheckForUnlock() {}
};
