#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// Gifts for reaching certain levels; none is given yet.
struct MilestoneRewardsRemoteSettings {
  struct Milestone {
    int Step = 0, Level = 0;
  };
  static inline std::string MilestoneRewardsLevels = "1_50,2_100,3_250,4_500";

  static std::vector<Milestone> Milestones();  // one that cannot be read is logged and left out

  BOOST_DESCRIBE_CLASS(MilestoneRewardsRemoteSettings, (), (MilestoneRewardsLevels), (), ())
};

struct MilestoneRewardsSaveData {
  static inline int LastWonMilestoneReward = 0;  // its step
  BOOST_DESCRIBE_CLASS(MilestoneRewardsSaveData, (), (LastWonMilestoneReward), (), ())
};
