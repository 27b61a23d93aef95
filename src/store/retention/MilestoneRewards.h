#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "sdk/core/save/MergeRule.h"

// The levels after which a milestone gift is given, as step_level pairs.
struct MilestoneRewardsRemoteSettings {
  struct Milestone {
    int Step = 0, Level = 0;
  };
  static inline bool MilestoneRewardsActive = true;
  static inline std::string MilestoneRewardsLevels = "1_50,2_100,3_250,4_500";

  static std::vector<Milestone> Milestones();  // A malformed pair is logged and skipped.

  BOOST_DESCRIBE_CLASS(MilestoneRewardsRemoteSettings, (), (MilestoneRewardsActive, MilestoneRewardsLevels), (), ())
};

// The last milestone step that was granted.
struct MilestoneRewardsSaveData {
  static inline int LastWonMilestoneReward = 0;
  static constexpr MergeRule Merging[] = {{Merge::Grows, "LastWonMilestoneReward"}};
  BOOST_DESCRIBE_CLASS(MilestoneRewardsSaveData, (), (LastWonMilestoneReward), (), ())
};
