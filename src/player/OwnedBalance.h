#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "engine/frame/Time.h"
#include "sdk/backend/BackendServiceManager.h"

// Registers how much the player has of something that the backend keeps under a key, so that the backend can be told of
// what it has missed. A constant beside the code that syncs the key:
//
//   const OwnedBalance goldBalance("coin", [] { return GlobalSaveData::_playerGold; });
class OwnedBalance {
 public:
  OwnedBalance(std::string key, std::function<std::int64_t()> read);  // below 0: not granted yet
  // For a time at which something ends, which the backend keeps as Unix seconds.
  OwnedBalance(std::string key, std::function<Engine::DateTime()> read);

  static void AddAll(BackendServiceManager::UserData& balances);
};
