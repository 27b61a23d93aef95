#pragma once
#include <algorithm>
#include <string>

#include "engine/base/Describe.h"
#include "engine/data/RecordDescription.h"
#include "server/core/Data.h"

namespace Server {

constexpr int KeptWeeks = 8;  // how long a reward waits for the player

// A prize, in data files and answers.
struct Reward {
  std::string reward;
  int count = 0;  // seconds for timed rewards
  BOOST_DESCRIBE_CLASS(Reward, (), (reward, count), (), ())
  static constexpr Engine::Note Notes[] = {{"reward", 0, NotEmpty}, {"count", 0, Between<1, 1'000'000>}};
};

// What the player on a rank gets. A rank can have several.
struct RankReward {
  int rank = 0;
  std::string reward;
  int count = 0;
  BOOST_DESCRIBE_CLASS(RankReward, (), (rank, reward, count), (), ())
  static constexpr Engine::Note Notes[] = {{"reward", 0, NotEmpty}, {"count", 0, Between<1, 1'000'000>}};
};

// `rewards` is any table whose entries have a rank.
template <class Rewards>
bool HasRewardFor(int rank, const Rewards& rewards) {
  return std::ranges::any_of(rewards, [rank](const auto& reward) { return reward.rank == rank; });
}

}  // namespace Server
