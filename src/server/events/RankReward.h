#pragma once
#include <string>

#include "engine/base/Describe.h"

namespace Server {

// What the player on a rank gets, in data files and answers. A rank can have several.
struct RankReward {
  int rank = 0;
  std::string reward;
  int count = 0;  // seconds for timed rewards
  BOOST_DESCRIBE_CLASS(RankReward, (), (rank, reward, count), (), ())
};

}  // namespace Server
