/*
 * Gathers the rewards of a rank into one list, row by row as RewardsOfRank finds them; a rank
 * without rows gives an empty list.
 */
#include "social/leaderboards/WeeklyRewards.h"

#include "foundation/economy/RankRewards.h"
#include "meta/rewards/RewardGrants.h"

std::vector<EventTypeAmount> GetLeaderboardWeeklyRewardsForRank(int rank,
                                                                const std::vector<LeaderboardWeeklyReward>& rewards) {
  std::vector<EventTypeAmount> found;
  for (const LeaderboardWeeklyReward& reward : RewardsOfRank(rewards, rank))
    Game::Common::Utils::AddNamedReward(found, reward.reward, reward.count);
  return found;
}
