#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

enum class TeamPlayerRole { Basic, CoLeader, Leader };
BOOST_DESCRIBE_ENUM(TeamPlayerRole, Basic, CoLeader, Leader)

enum class TeamPlayerStatus {
  Awaiting,  // has asked to join and was not accepted yet
  Approved,
  Banned
};
BOOST_DESCRIBE_ENUM(TeamPlayerStatus, Awaiting, Approved, Banned)

// The longest texts that a player can write, in UTF-16 code units.
namespace TeamConstants {
constexpr int MessageMaxCharacterLimit = 500;
constexpr int TeamNameMaxCharacterLimit = 20;
constexpr int TeamDescriptionMaxCharacterLimit = 80;
}  // namespace TeamConstants

// A member of a team, or a player who waits to be accepted.
class TeamPlayerData {
 public:
  TeamPlayerRole playerRole = TeamPlayerRole::Basic;
  std::string playerId, playerName;
  int endlessLeagueScore = 0;
  int helpCount = 0;  // lives given
  int level = 0;
  ::TeamPlayerStatus TeamPlayerStatus = ::TeamPlayerStatus::Awaiting;
  std::string logoFrameID, usernameEffectID;  // cosmetics of the season pass
  std::string fbID;

  bool IsMyPlayer() const;
};

// A team: the player's own, or one in a list.
class TeamData {
 public:
  std::string teamId, teamName;
  std::string teamLogoSpriteIndex;  // the key of its logo
  std::string teamDescription;
  bool isOpen = false;  // anybody who has the level can join; a closed team has to accept the player
  int teamScore = 0;
  int minLevel = 0;
  int weeklyHelpCount = 0;
  int capacity = 0;  // the number of members
  int maxCapacity = 0;
  std::vector<std::shared_ptr<TeamPlayerData>> teamPlayerDatas;  // also those who wait to be accepted

  std::shared_ptr<TeamPlayerData> FindPlayer(const std::string& playerId) const;  // or null
  std::shared_ptr<TeamPlayerData> GetMyTeamPlayerData() const;
  bool IsMyUserAwaitingInThisTeam() const;
  bool HasRemovedMyUser() const;  // who can never join it again
  bool IsMaxCoLeaderReached(int coLeaderCapacity) const;
  bool IsFull() const { return capacity >= maxCapacity; }
};
