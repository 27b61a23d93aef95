#pragma once
#include <string>
#include <vector>

#include "foundation/records/BackendRecords.h"
#include "sdk/backend/LeaderboardRecords.h"

// The values are stored in saves.
enum class LeaderboardType { Weekly, Friends, Players, Teams, Endless };
BOOST_DESCRIBE_ENUM(LeaderboardType, Weekly, Friends, Players, Teams, Endless)
enum class LeaderboardMode : int { None, Global, Regional };
BOOST_DESCRIBE_ENUM(LeaderboardMode, None, Global, Regional)
enum class LeaderboardWeeklyType { Current, Previous };
BOOST_DESCRIBE_ENUM(LeaderboardWeeklyType, Current, Previous)

// The rows and answers of the backend, in its JSON format.

struct LeaderboardPlayer : LeaderboardInfo {
  std::string uID, u;  // the user's id and name
  int l = 0;           // level
  std::string fbID;
  BOOST_DESCRIBE_CLASS(LeaderboardPlayer, (LeaderboardInfo), (uID, u, l, fbID), (), ())
};

struct LeaderboardTeam : LeaderboardInfo {
  int c = 0;   // members
  int tS = 0;  // the team's score
  int mC = 0;  // how many members it can have
  BOOST_DESCRIBE_CLASS(LeaderboardTeam, (LeaderboardInfo), (c, tS, mC), (), ())
};

// One page of a long board. Pages count from 1.
struct ALeaderboardData {
  int currentPage = 0, totalPage = 0;
  BOOST_DESCRIBE_CLASS(ALeaderboardData, (), (currentPage, totalPage), (), ())
};

struct LeaderboardPlayerData : ALeaderboardData {
  std::vector<LeaderboardPlayer> players;
  std::vector<LeaderboardPlayer>& Rows() { return players; }
  BOOST_DESCRIBE_CLASS(LeaderboardPlayerData, (ALeaderboardData), (players), (), ())
};

struct LeaderboardTeamData : ALeaderboardData {
  std::vector<LeaderboardTeam> teams;
  std::vector<LeaderboardTeam>& Rows() { return teams; }
  BOOST_DESCRIBE_CLASS(LeaderboardTeamData, (ALeaderboardData), (teams), (), ())
};

struct PlayerLeaderboardRankData : Game::Common::BackendStatusMessage {
  int rank = 0;  // in the world; 0: not ranked
  BOOST_DESCRIBE_CLASS(PlayerLeaderboardRankData, (Game::Common::BackendStatusMessage), (rank), (), ())
};

// One reward of a rank in the weekly board. A rank can have several.
struct LeaderboardWeeklyReward {
  int rank = 0;
  std::string reward;  // as ParseRewardType reads it
  int count = 0;       // seconds for timed rewards
  BOOST_DESCRIBE_CLASS(LeaderboardWeeklyReward, (), (rank, reward, count), (), ())
};

struct LeaderboardWeeklyData {
  int eventID = 0;  // the number of the week
  std::vector<LeaderboardFriend> friendList;
  int remainingTime = 0;  // seconds
  std::vector<LeaderboardWeeklyReward> rewards;
  BOOST_DESCRIBE_CLASS(LeaderboardWeeklyData, (), (eventID, friendList, remainingTime, rewards), (), ())
};
