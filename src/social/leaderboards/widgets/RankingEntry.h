#pragma once
#include <string>
#include <vector>

#include "foundation/economy/EventTypeAmount.h"

// What a row of a ranking shows of one player or team. A row of a team has the team's id and name as `userID` and
// `username`.
struct RankingEntry {
  std::string userID, username;
  int rank = 0;  // from 1
  int score = 0, endlessScore = 0;
  bool isPlayer = false;                                    // the player's own row, or that of the player's team
  std::string teamID, teamName, teamLogo;                   // a tap on the row offers to view this team
  std::string lFID, uEID, fbID;                             // profile frame, name effect and id in the social network
  int capacity = 0, maxCapacity = 0;                        // a team's members
  std::vector<Game::MenuRewards::EventTypeAmount> rewards;  // of this rank; timed rewards carry seconds

  bool operator==(const RankingEntry&) const = default;
};
