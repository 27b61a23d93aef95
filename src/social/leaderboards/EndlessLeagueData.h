#pragma once
#include <optional>
#include <string>

#include "engine/frame/Time.h"

enum class EndlessLeagueStatus { available, disable, finished, waitingForResult };
enum class EndlessLeagueUserStatus { levelNotEnough, joined, rewarded, available, notJoined };

// The backend's data for the current season of the endless league.
// STAND-IN: only the fields that the level order and the level start read; the rest comes with the league.
struct EndlessLeagueData {
  int seasonID = 0;
  std::string firstLevels;                 // ids, played first
  std::string leagueLevels;                // ids, played over and over
  Engine::DateTime leagueFinishTime = {};  // UTC
  // STAND-IN: nothing reads the league and the group from the backend yet.
  std::optional<int> league;
  std::string groupID;
  std::string minGameVersion;
  int leagueMinLevel = 0;
  std::int64_t leagueRemainingTime = 0;
  EndlessLeagueStatus leagueStatus = {};
  EndlessLeagueUserStatus userStatus = {};
};
