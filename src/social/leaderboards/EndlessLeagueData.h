#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Time.h"
#include "foundation/economy/EventTypeAmount.h"

// The answers of the backend about the endless league, in its JSON format.

enum class EndlessLeagueStatus { available, disable, finished, waitingForResult };
BOOST_DESCRIBE_ENUM(EndlessLeagueStatus, available, disable, finished, waitingForResult)
enum class EndlessLeaguePlayerStatus { levelNotEnough, joined, rewarded, available, notJoined };
BOOST_DESCRIBE_ENUM(EndlessLeaguePlayerStatus, levelNotEnough, joined, rewarded, available, notJoined)

struct EndlessLeaguePlayerTeamData {
  std::string teamID, teamLogo, teamName, teamType;

  std::string ToString() const;  // for logs, as in the records below
  BOOST_DESCRIBE_CLASS(EndlessLeaguePlayerTeamData, (), (teamID, teamLogo, teamName, teamType), (), ())
};

struct EndlessLeaguePlayerData {
  std::string userid, userName;
  std::int64_t score = 0;  // as the backend sent it
  bool isBot = false;
  std::string logoFrameID, usernameEffectID;
  EndlessLeaguePlayerTeamData team;

  bool IsPlayer() const;
  int CountedScore() const;  // as the backend knows it
  int GetScore() const;      // with the player's own points that have not been sent yet
  std::string ToString() const;
  BOOST_DESCRIBE_CLASS(EndlessLeaguePlayerData, (),
                       (userid, userName, score, isBot, logoFrameID, usernameEffectID, team), (), ())
};

struct EndlessLeagueRewardData {
  int rank = 0;
  std::string reward;
  int count = 0;

  Game::MenuRewards::EventTypeAmount GetTypeAndAmount() const;
  BOOST_DESCRIBE_CLASS(EndlessLeagueRewardData, (), (rank, reward, count), (), ())
};

// The current season.
struct EndlessLeagueData {
  int seasonID = 0;
  std::string firstLevels;                 // ids, played first
  std::string leagueLevels;                // ids, played over and over
  Engine::DateTime leagueFinishTime = {};  // UTC, computed when the answer arrives
  std::optional<int> league;
  std::string groupID;
  std::string minGameVersion;
  int leagueMinLevel = 0;
  std::int64_t leagueRemainingTime = 0;  // seconds, at the time of the answer
  EndlessLeagueStatus leagueStatus = {};
  EndlessLeaguePlayerStatus userStatus = {};
  int prevLeagueRank = 0;  // in the season that has just ended
  std::vector<EndlessLeagueRewardData> leagueRewardList;
  std::vector<EndlessLeaguePlayerData> leagueScoreList;
  int statusCode = -1;
  std::string statusMsg;
  BOOST_DESCRIBE_CLASS(EndlessLeagueData, (),
                       (seasonID, firstLevels, leagueLevels, leagueFinishTime, league, groupID, minGameVersion,
                        leagueMinLevel, leagueRemainingTime, leagueStatus, userStatus, prevLeagueRank, leagueRewardList,
                        leagueScoreList, statusCode, statusMsg),
                       (), ())
};

// The final board of the season before.
struct EndlessLeaguePrevLeaderboardData {
  std::vector<EndlessLeaguePlayerData> leagueScoreList;
  int statusCode = -1;
  std::string statusMsg;

  std::string ToString() const;
  BOOST_DESCRIBE_CLASS(EndlessLeaguePrevLeaderboardData, (), (leagueScoreList, statusCode, statusMsg), (), ())
};
