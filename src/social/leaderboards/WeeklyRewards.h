#pragma once
#include <vector>

#include "foundation/economy/EventTypeAmount.h"
#include "social/leaderboards/LeaderboardData.h"

// The rewards of one rank of a week, in the table's order. Timed ones carry seconds.
std::vector<Game::MenuRewards::EventTypeAmount> GetLeaderboardWeeklyRewardsForRank(
    int rank, const std::vector<LeaderboardWeeklyReward>& rewards);
