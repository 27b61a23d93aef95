#pragma once

// Remote settings of the leaderboards.
// STAND-IN: one key, not registered.
struct LeaderboardRemoteConfigs {
  static inline bool FriendsLeaderboardActive = false;
};
