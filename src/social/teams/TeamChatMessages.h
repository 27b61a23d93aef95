#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/frame/Time.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/records/BackendRecords.h"
#include "sdk/backend/SocialGroupRecords.h"

// A message of the team chat.
class ATeamChatMessage {
 public:
  virtual ~ATeamChatMessage() = default;

  std::string messageId;
  std::string userId;  // the author; of a lives request, the player who asks
  std::string username;
  Engine::DateTime dateTime;  // UTC
  TeamChatMessageType teamChatMessageType = TeamChatMessageType::Standard;

  virtual bool ShowInView() const { return true; }
};

// Written by a player, or by the game's makers.
class TeamChatMessage : public ATeamChatMessage {
 public:
  std::string message;
};

struct TeamChatNotificationContent {
  std::string effectorUserId, effectorUsername;  // who has acted
  std::string affectedUserId, affectedUsername;  // on whom; empty for joins, leaves and changes of the team
};
BOOST_DESCRIBE_STRUCT(TeamChatNotificationContent, (),
                      (effectorUserId, effectorUsername, affectedUserId, affectedUsername))

// Tells that somebody joined, left, was removed, accepted, promoted or demoted, or has edited the team.
class TeamChatNotificationMessage : public ATeamChatMessage {
 public:
  TeamChatNotificationMessage() = default;
  TeamChatNotificationMessage(TeamChatMessageType type, TeamChatNotificationContent content)
      : teamChatNotificationContent(std::move(content)) {
    teamChatMessageType = type;
  }
  TeamChatNotificationContent teamChatNotificationContent;
};

struct TeamChatRequestSenderInfo {
  std::string user_id;
  bool collect = false;
};
BOOST_DESCRIBE_STRUCT(TeamChatRequestSenderInfo, (), (user_id, collect))

struct TeamChatRequestContent {
  std::string health_request_user;
  std::vector<TeamChatRequestSenderInfo> health_sender_users;  // who has given a life
  int health_max = 0;

  int GetCurrentHelpCount() const { return static_cast<int>(health_sender_users.size()); }
  bool IsMaxReached() const { return GetCurrentHelpCount() >= health_max; }
};
BOOST_DESCRIBE_STRUCT(TeamChatRequestContent, (), (health_request_user, health_sender_users, health_max))

// Asks the team for lives.
class TeamChatRequestHelpMessage : public ATeamChatMessage {
 public:
  TeamChatRequestContent teamChatRequestContent;

  bool IsHelpedByMeAlready() const;
  bool IsRequestSentByMe() const;
  bool CanBeDiscardedInView() const { return teamChatRequestContent.IsMaxReached(); }
  bool ShowInView() const override { return !CanBeDiscardedInView(); }
};

struct TeamChatJourneyGiftContent {
  std::string userID;  // the giver
  Game::Common::BackendRewardData reward;
  std::vector<std::string> claim_list;
};
BOOST_DESCRIBE_STRUCT(TeamChatJourneyGiftContent, (), (userID, reward, claim_list))

// A gift to the whole team by an owner of the season pass.
class TeamChatJourneyGiftMessage : public ATeamChatMessage {
 public:
  std::string senderUserId;
  Game::MenuRewards::EventTypeAmount eventTypeAmount;
  std::vector<std::string> claimList;  // ids of the players who have claimed it

  bool CanBeClaimedByMe() const;
};
