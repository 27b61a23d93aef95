/*
 * Plays a thousand consecutive seeds, counted from gtest's random seed, until one fails.
 */
#include "support/ChaosTest.h"

namespace {

// --gtest_random_seed selects other seeds.
TEST_F(ChaosTest, AThousandLevelsSurviveRandomInput) {
  const auto first = static_cast<std::uint64_t>(GTEST_FLAG_GET(random_seed));
  for (std::uint64_t seed = first; seed < first + 1000 && !HasFailure(); ++seed) Play(seed);
}

}  // namespace
