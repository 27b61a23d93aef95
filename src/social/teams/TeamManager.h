#pragma once
#include <string>
#include <vector>

// Manages the player's team.
// STAND-IN: teams do not exist yet.
class TeamManager {
 public:
  static void CheckForUnlock() {}
  static int GetFreeLivesCount() { return 0; }  // STAND-IN: nobody can send lives
  static std::vector<std::string> GetTeamLogoKeys() { return {}; }  // STAND-IN: there is no table of team logos
};
