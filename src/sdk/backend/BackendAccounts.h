#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// A player's account on one server.
struct BackendAccount {
  std::string userId, password;
  std::string secret;     // proves to a server that has lost the account whose it is; older accounts have none
  std::string successor;  // the account that goes on with this one's game until the server knows this one again
  bool isLinked = false;  // the server knows the player's social account
  bool isNamed = true;    // and the player's name
  int level = 0;          // of a game that the player has left for another one, and can return to
  BOOST_DESCRIBE_CLASS(BackendAccount, (), (userId, password, secret, successor, isLinked, isNamed, level), (), ())

  // Each later sign-in sends these texts, and a server takes only short ones.
  bool CanSignIn() const {
    constexpr std::size_t longest = 1000;
    return !userId.empty() && !password.empty() && std::max({userId.size(), password.size(), secret.size()}) <= longest;
  }
};

// The saved accounts on the servers that this game has used. The device's store is encrypted; never log a password.
struct BackendAccounts {
  static inline std::map<std::string, BackendAccount> ByServer;               // address -> account
  static inline std::map<std::string, std::vector<BackendAccount>> Replaced;  // by others of the same server
  static inline std::string ServerAddress;  // the fastest server, found at the first start
  BOOST_DESCRIBE_CLASS(BackendAccounts, (), (ByServer, Replaced, ServerAddress), (), ())
};
