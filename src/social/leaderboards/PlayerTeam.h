#pragma once
#include <string>

// What the boards show of the player's team. Everything is empty without a team.
struct PlayerTeam {
  std::string id, name, logo;
  int members = 0, maxMembers = 0;
  int score = 0;  // with the levels that the player has won since the team was last read
};
PlayerTeam GetPlayerTeam();
