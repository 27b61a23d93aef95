#pragma once
#include "engine/base/Describe.h"

// Remote config of the teams.
struct TeamRemoteSettings {
  static inline int TeamUnlockLevel = 21;
  static inline int TeamRefreshTime = 15;                  // seconds between two refreshes that nobody has forced
  static inline int TeamJoinSpamProtectionSeconds = 1800;  // before the same open team can be joined a third time

  BOOST_DESCRIBE_CLASS(TeamRemoteSettings, (), (TeamUnlockLevel, TeamRefreshTime, TeamJoinSpamProtectionSeconds), (),
                       ())
};
