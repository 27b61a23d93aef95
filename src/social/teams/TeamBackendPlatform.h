#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "sdk/backend/SocialGroupRecords.h"

// A life that a team mate has sent and that waits for the player.
struct TeamHealthStore {
  std::string msg_id;             // collects it
  std::string user_id, username;  // who has sent it
};
BOOST_DESCRIBE_STRUCT(TeamHealthStore, (), (msg_id, user_id, username))

struct TeamHealthStoreResponseMessage {
  std::vector<TeamHealthStore> list;

  std::string ToString() const;
};
BOOST_DESCRIBE_STRUCT(TeamHealthStoreResponseMessage, (), (list))

// Sends the backend's operations for the lives that team mates give each other.
class TeamBackendPlatform {
 public:
  using OnDone = Engine::Action<bool, TeamCommonResponse>;

  static void GetHealthList(const Engine::Action<bool, TeamHealthStoreResponseMessage>& onComplete);
  static void SendTeamHealth(const std::string& requestMessageId, const OnDone& onComplete);
  static void SendTeamHealthCollectV2(const std::string& messageId, const OnDone& onComplete);
};
