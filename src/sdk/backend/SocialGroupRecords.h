#pragma once
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Text.h"

// The records of the backend's team operations. Their members carry the names of the JSON.

// The limits and prices that come with every response about the player's own team.
struct TeamConfig {
  int TeamCreateCost = 100;
  int TeamCapacity = 50;
  int TeamCoLeaderCapacity = 3;
  int HealthStoreMax = 10;  // lives that a player can have waiting
  int HealthHelpCoin = 5;   // gold for giving a life
};
BOOST_DESCRIBE_STRUCT(TeamConfig, (),
                      (TeamCreateCost, TeamCapacity, TeamCoLeaderCapacity, HealthStoreMax, HealthHelpCoin))

struct Team {
  std::string team_id, description, logo, name;
  int required_level = 0;
  std::string team_type;  // "open" or "closed"
  int capacity = 0;       // the number of members
  int max_capacity = 0;
  int teamScore = 0;
  int weeklyHelpCount = 0;  // lives given this week
};
BOOST_DESCRIBE_STRUCT(Team, (),
                      (team_id, description, logo, name, required_level, team_type, capacity, max_capacity, teamScore,
                       weeklyHelpCount))

// A member, or a player who waits to be accepted.
struct TeamUser {
  std::string user_id, username;
  int role = 0;  // 0 basic, 1 co-leader, 2 leader
  int endlessLeagueScore = 0;
  int helpCount = 0;
  int level = 0;
  int status = 0;  // 0 awaiting, 1 approved, 2 banned
  std::string logoFrameID, usernameEffectID, fbID;
};
BOOST_DESCRIBE_STRUCT(TeamUser, (),
                      (user_id, username, role, endlessLeagueScore, helpCount, level, status, logoFrameID,
                       usernameEffectID, fbID))

struct TeamUserInfo {
  static constexpr std::int64_t Never = std::numeric_limits<std::int64_t>::max();
  std::int64_t nextHealthRequestTime = Never;  // Unix seconds from which the player may ask for lives again
};
BOOST_DESCRIBE_STRUCT(TeamUserInfo, (), (nextHealthRequestTime))

struct TeamResponse {
  std::optional<TeamConfig> configs;
  std::optional<Team> team;  // empty if the player has no team
  std::vector<TeamUser> users;
  TeamUserInfo user;
};
BOOST_DESCRIBE_STRUCT(TeamResponse, (), (configs, team, users, user))

enum class TeamResponseCode {
  None = -1,
  Success = 0,
  TeamReject = 1052,  // the team does not take this player
  BadWord = 1061      // the word filter refused the name or the description
};

// The response to every change of a team.
struct TeamCommonResponse {
  std::string msg_id;  // of the chat message that the change has created, if any
  std::string statusCode, statusMsg;

  ::TeamResponseCode TeamResponseCode() const {
    return static_cast<::TeamResponseCode>(Engine::ParseNumber(statusCode).value_or(-1));
  }
  bool IsStatusOk() const { return TeamResponseCode() == ::TeamResponseCode::Success; }
};
BOOST_DESCRIBE_STRUCT(TeamCommonResponse, (), (msg_id, statusCode, statusMsg))

enum class TeamChatMessageType {
  Standard,
  Join,
  Kick,
  HealthRequest,
  Upgrade,
  Downgrade,
  Leave,
  Apply,
  TeamInfoUpdated,
  AdminMessage,
  TeamGift
};
BOOST_DESCRIBE_ENUM(TeamChatMessageType, Standard, Join, Kick, HealthRequest, Upgrade, Downgrade, Leave, Apply,
                    TeamInfoUpdated, AdminMessage, TeamGift)

// A chat message as the backend keeps it.
struct TeamMessage {
  std::string msg_id, user_id, team_id, message;
  std::string message_type;     // a number; see TeamUtils
  std::string message_content;  // a JSON text whose form depends on the type
  std::int64_t created_at = 0;  // Unix seconds
  std::int64_t expired_at = 0;
  std::vector<std::string> claim_list;  // ids of the players who have claimed a gift
};
BOOST_DESCRIBE_STRUCT(TeamMessage, (),
                      (msg_id, user_id, team_id, message, message_type, message_content, created_at, expired_at,
                       claim_list))
