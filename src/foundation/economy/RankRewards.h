#pragma once
#include <algorithm>
#include <iterator>
#include <vector>

// What a table of rewards has for one rank, in its order. Most tables have one entry for each.
template <class Reward>
std::vector<Reward> RewardsOfRank(const std::vector<Reward>& table, int rank) {
  std::vector<Reward> rewards;
  std::ranges::copy_if(table, std::back_inserter(rewards), [rank](const Reward& each) { return each.rank == rank; });
  return rewards;
}
