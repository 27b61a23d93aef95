#pragma once

// Remote config of the leaderboards.
// STAND-IN: only two switches; it is not registered with the remote config.
struct LeaderboardRemoteConfigs {
  static inline bool FriendsLeaderboardActive = false;
  static inline bool WeeklyLeaderboardFacebookButton = false;
};
