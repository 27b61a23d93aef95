#pragma once
#include <string>
#include <vector>

// The player's team; there are none yet.
class TeamManager {
 public:
  static void CheckForUnlock() {}
  static int GetFreeLivesCount() { return 0; }  // STAND-IN: nobody can send lives
  static std::vector<std::string> GetTeamLogoKeys() { return {}; }  // STAND-IN: there is no table of team logos
};
