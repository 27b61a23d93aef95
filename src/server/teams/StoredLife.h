#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "server/core/Call.h"

namespace Server {

// A life that a team mate has given and that was not collected yet, by "PLAYER/ID".
struct StoredLife {
  static constexpr auto Table = "team_lives";

  std::string user_id, username;  // the giver

  static std::string KeyOf(const std::string& playerId, const std::string& id) { return playerId + "/" + id; }
  static void Add(Call& call, const std::string& playerId, const StoredLife& life) {
    call.Records.Put(KeyOf(playerId, call.NewId()), life);
  }

  BOOST_DESCRIBE_CLASS(StoredLife, (), (user_id, username), (), ())
};

}  // namespace Server
