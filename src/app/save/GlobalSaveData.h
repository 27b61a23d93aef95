#pragma once
#include <string>

// The player's record.
struct GlobalSaveData {
  static inline int _playerGold = -1;  // -1: has not been given the first gold yet
  static inline int _boosterWinStreakCount = 0;
  static inline std::string _username;
  static inline bool _usernameSet = false;
  static inline int _usernameChangeCount = 0;

  static void SetUsername(std::string username) {
    if (_usernameSet) ++_usernameChangeCount;
    _username = std::move(username);
    _usernameSet = true;
  }
};
