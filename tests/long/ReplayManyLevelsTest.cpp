#include "support/ReplayTest.h"

namespace {

using ReplayManyLevelsTest = ReplayTest;

TEST_F(ReplayManyLevelsTest, ReplaysEndAsTheirRecordingsDid) {
  ASSERT_TRUE(Begin());
  for (int seed = 1; seed <= 30; ++seed) {
    const std::string id = Format("DL{}", 6 + seed % 15);
    ExpectSameEndWhenReplayed(id, seed, false, 1.0f / 47);
    ExpectSameEndWhenReplayed(id, seed, true, 1.0f / 60);
  }
}

}  // namespace
