#pragma once
#include <string>

#include "engine/base/Describe.h"

namespace Server {

// The player of a social account, by its id, which is named PERSON_SECRET.
struct SocialAccount {
  static constexpr auto Table = "social_accounts";
  std::string PlayerId;
  BOOST_DESCRIBE_CLASS(SocialAccount, (), (PlayerId), (), ())
};

}  // namespace Server
