#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "sdk/core/save/MergeRule.h"

// Saves how many tries the player needed for the last levels.
struct RdsSaveData {
  // Oldest first. The last entry belongs to the current level and includes the current try.
  static inline std::vector<float> LastTryCounts = std::vector<float>(10, 1);
  static inline int maxTryCountHoldCount = 10;

  static void AddNewTryCount(bool isSuccess);
  static void UpdateLastCompletedLevelTryCount(float exactTryCount);
  static float GetCurrentLevelTryCount() { return LastTryCounts.empty() ? 1 : LastTryCounts.back(); }
  static void PrintLastTryCounts();

  static constexpr MergeRule Merging[] = {{Merge::Newest, "*"}};
  BOOST_DESCRIBE_CLASS(RdsSaveData, (), (LastTryCounts, maxTryCountHoldCount), (), ())
};
