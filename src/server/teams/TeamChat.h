#pragma once
#include <string>
#include <vector>

#include "server/teams/Teams.h"

namespace Server {

// A message of a team's chat, by its id, which is "TEAM/NUMBER". Its members are those that clients get.
struct TeamMessage {
  static constexpr auto Table = "team_messages";

  std::string msg_id, user_id, team_id, message, message_type, message_content;
  std::int64_t created_at = 0, expired_at = 0;
  std::vector<std::string> claim_list;

  BOOST_DESCRIBE_CLASS(TeamMessage, (),
                       (msg_id, user_id, team_id, message, message_type, message_content, created_at, expired_at,
                        claim_list),
                       (), ())
};

// The content of a message that tells of a change in the team.
struct TeamNotice {
  std::string effectorUserId, effectorUsername, affectedUserId, affectedUsername;
  BOOST_DESCRIBE_CLASS(TeamNotice, (), (effectorUserId, effectorUsername, affectedUserId, affectedUsername), (), ())
};

struct LifeGiver {
  std::string user_id;
  bool collect = false;
  BOOST_DESCRIBE_CLASS(LifeGiver, (), (user_id, collect), (), ())
};

// The content of a request for lives.
struct LivesRequest {
  std::string health_request_user;
  std::vector<LifeGiver> health_sender_users;
  int health_max = 0;
  BOOST_DESCRIBE_CLASS(LivesRequest, (), (health_request_user, health_sender_users, health_max), (), ())
};

// The content of a gift to the whole team.
struct TeamGift {
  std::string userID;  // the giver
  Engine::JsonValue reward;
  std::vector<std::string> claim_list;
  BOOST_DESCRIBE_CLASS(TeamGift, (), (userID, reward, claim_list), (), ())
};

namespace TeamMessageTypes {
constexpr auto Text = "0", Join = "1", Kick = "2", Lives = "3", Upgrade = "4", Downgrade = "5", Leave = "6",
               Accepted = "7", Edited = "8", Gift = "20";
}

class TeamChat {
 public:
  explicit TeamChat(Call& call) : _call(call) {}

  // Stores the message and sends it to all members. A player who has just left gets it too if they are named.
  TeamMessage Post(const std::string& teamId, TeamMessage message, const std::string& leaver = {});
  void PostNotice(const std::string& teamId, const char* type, const TeamNotice& notice, std::int64_t time);
  void Update(const TeamMessage& message);  // stores a changed message and sends it again

  // The newest first. `before` is the number of the oldest message that is known already, or 0.
  std::vector<TeamMessage> Page(const std::string& teamId, int limit, std::int64_t before = 0);

  TeamMessage RequestLives(const std::string& teamId, const std::string& playerId, std::int64_t time);
  // Returns false if the request is full, the player's own, or was answered by the player already.
  bool GiveLife(const std::string& teamId, const std::string& messageId, const std::string& playerId);

  void PostGift(const std::string& teamId, const std::string& playerId, const Engine::JsonValue& reward,
                std::int64_t time);
  // Returns false if there is no such gift, or it is the player's own or was claimed by the player already.
  bool ClaimGift(const std::string& teamId, const std::string& messageId, const std::string& playerId);

  static std::string ChannelOf(const std::string& teamId, const std::string& playerId) {
    return "team " + teamId + " " + playerId;
  }

 private:
  void RemoveOldest(const std::string& teamId, Team& team);
  void Send(const TeamMessage& message, const std::string& leaver);
  Call& _call;
};

}  // namespace Server
