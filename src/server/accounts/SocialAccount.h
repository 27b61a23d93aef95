#pragma once
#include <string>

#include "engine/base/Describe.h"

namespace Server {

// The player of a social account, by its id, which is named PERSON_SECRET.
struct SocialAccount {
  static constexpr auto Table = "social_accounts";
  std::string PlayerId;
  std::string Secret;  // of the player, sealed for devices that know the access token; empty if none has told it
  BOOST_DESCRIBE_CLASS(SocialAccount, (), (PlayerId, Secret), (), ())
};

}  // namespace Server
