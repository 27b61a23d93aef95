#pragma once
#include <optional>

#include "engine/objects/Routine.h"
#include "meta/rewards/RewardClaim.h"
#include "social/leaderboards/LeaderboardData.h"

// The backend's operations for leaderboards. Every callback comes once, in a later frame; after a failure it gets
// false.
class LeaderboardBackendPlatform {
 public:
  static void Initialize(const Engine::Cancellation& cancellation);  // cancels all later requests

  // The whole board: its pages are requested at once and put together in their order.
  static void GetLeaderboardPlayers(LeaderboardMode mode,
                                    const Engine::Action<bool, LeaderboardPlayerData>& onComplete);
  static void GetLeaderboardTeams(LeaderboardMode mode, const Engine::Action<bool, LeaderboardTeamData>& onComplete);

  static void GetPlayerLeaderboardRank(const Engine::Action<bool, int>& onComplete);  // in the world
  static void GetLeaderboardWeekly(LeaderboardWeeklyType week,
                                   const Engine::Action<bool, LeaderboardWeeklyData>& onComplete);
  static void GetLeaderboardWeeklyReward(const Engine::Action<ClaimAnswer>& onComplete);
  // Removes the link to the social network.
  static void DisconnectFacebookToBackend(const std::string& fbID, const Engine::Action<bool>& onComplete);

 private:
  static inline std::optional<Engine::Cancellation> _cancellation;
};
