#pragma once
#include <cstdint>
#include <string>

// An A/B test that this player is in, and the player's variant.
struct UserABConfigData {
  std::string remoteConfigSource;
  bool isForNewUser = false;
  std::int64_t testId = 0;
  std::string testName, testVariant;
  std::string abConfigVersion;
  bool isAbExclusive = false;
};
