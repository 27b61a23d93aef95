#include "support/ReplayTest.h"

namespace {

using ReplayManyLevelsTest = ReplayTest;

TEST_F(ReplayManyLevelsTest, ReplaysEndAsTheirRecordingsDid) {
  ASSERT_TRUE(Begin());
  for (int seed = 1; seed <= 30; ++seed) {
    const std::string id = Format("DL{}", 6 + seed % 15);
    ExpectSameCourseWhenReplayed(id, seed, false, 1.0f / 47);
    ExpectSameCourseWhenReplayed(id, seed, true, 1.0f / 30);
  }
}

// The levels that introduce the obstacles, from the large box to the light panel, and a bonus level.
TEST_F(ReplayManyLevelsTest, LevelsWithObstaclesReplayAsRecorded) {
  ASSERT_TRUE(Begin());
  for (const int number : {67, 76, 80, 85, 130, 139, 157, 175, 214, 238, 250, 262, 286, 310, 334, 346})
    for (const bool isHasty : {false, true})
      ExpectSameCourseWhenReplayed(Format("DL{}", number), 1, isHasty, 1.0f / 47, 8);
}

// These mix all elements.
TEST_F(ReplayManyLevelsTest, LateLevelsReplayAsRecorded) {
  ASSERT_TRUE(Begin());
  for (int number = 351; number <= 650; number += 7)
    ExpectSameCourseWhenReplayed(Format("DL{}", number), number, number % 2 == 0, 1.0f / 47, 12);
}

}  // namespace
