#pragma once
#include <cstdint>
#include <string>

// One test that this player takes part in, and the variant the player sees.
struct UserABConfigData {
  std::string remoteConfigSource;
  bool isForNewUser = false;
  std::int64_t testId = 0;
  std::string testName, testVariant;
  std::string abConfigVersion;
  bool isAbExclusive = false;
};
