#pragma once
#include "engine/base/Describe.h"

// The remote keys of the leaderboards.
struct LeaderboardRemoteConfigs {
  static inline int WeeklyUnlockLevel = 45;
  static inline int LeaderboardRefreshTime = 300;  // seconds until a board is fetched again
  static inline bool WeeklyLeaderboardActive = false;
  static inline bool FriendsLeaderboardActive = false;
  static inline int DefaultLeaderboardIndex = 0;               // the tab that is shown first
  static inline bool WeeklyLeaderboardFacebookButton = false;  // offers the log-in instead of the invitation

  BOOST_DESCRIBE_CLASS(LeaderboardRemoteConfigs, (),
                       (WeeklyUnlockLevel, LeaderboardRefreshTime, WeeklyLeaderboardActive, FriendsLeaderboardActive,
                        DefaultLeaderboardIndex, WeeklyLeaderboardFacebookButton),
                       (), ())
};
