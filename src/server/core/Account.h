#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Server {

struct Password {
  std::string Salt, Hash;  // in Base64
  // Two bytes of a fast hash. They refuse nearly every wrong password at once, and are no help in guessing the 24
  // random bytes of a right one.
  std::string Check;
  BOOST_DESCRIBE_CLASS(Password, (), (Salt, Hash, Check), (), ())
};

// How a player signs in, by player id. Every player has one.
struct Account {
  static constexpr auto Table = "accounts";
  std::vector<Password> Passwords;  // the last used first
  BOOST_DESCRIBE_CLASS(Account, (), (Passwords), (), ())
};

}  // namespace Server
