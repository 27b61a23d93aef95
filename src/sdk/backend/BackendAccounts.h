#pragma once
#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// A player's account on one server.
struct BackendAccount {
  std::string userId, password;
  std::string secret;     // proves to a server that has lost the account whose it is; other backends may give none
  std::string username;   // as the server knows it
  bool isLinked = false;  // the server knows the player's social account
  BOOST_DESCRIBE_CLASS(BackendAccount, (), (userId, password, secret, username, isLinked), (), ())

  // Each later sign-in sends these texts, and a server takes only short ones.
  bool CanSignIn() const {
    constexpr std::size_t longest = 1000;
    return !userId.empty() && !password.empty() && std::max({userId.size(), password.size(), secret.size()}) <= longest;
  }
};

// A game on this device. It is played on every server that the player chooses, with an account of its own there.
struct BackendGame {
  // By address. The first account is in use. The server has lost the others, and may get its data back.
  std::map<std::string, std::vector<BackendAccount>> accounts;
  int level = 0;  // if the player has left it for another game, and can return to it
  BOOST_DESCRIBE_CLASS(BackendGame, (), (accounts, level), (), ())
};

// The device's store is encrypted; never log a password.
struct BackendAccounts {
  static inline std::map<std::string, BackendGame> Games;  // by SaveManager::Player
  static inline std::string ServerAddress;                 // the fastest server, found at the first start

  // Of the present game on the present server, or on the last one. Null before the sign-up.
  static BackendAccount* Present();
  // Whether the present game has this user id on any server.
  static bool IsOfPresentGame(const std::string& userId);
  // The game has ended before one that was taken up with a code had arrived. Only the server where it was taken up has
  // it, so on the others the last game goes on.
  static void SkipMissingGame(const std::string& server);

  BOOST_DESCRIBE_CLASS(BackendAccounts, (), (Games, ServerAddress), (), ())
};
