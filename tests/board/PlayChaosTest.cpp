/*
 * Plays seeded random input, stopping at the first failing seed.
 */
#include "support/ChaosTest.h"

namespace {

TEST_F(ChaosTest, LevelsSurviveRandomInput) {
  for (std::uint64_t seed = 1; seed <= 25 && !HasFailure(); ++seed) Play(seed);
}

}  // namespace
