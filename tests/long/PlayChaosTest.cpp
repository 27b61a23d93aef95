#include "support/ChaosTest.h"

namespace {

// Other ones with --gtest_random_seed.
TEST_F(ChaosTest, AThousandLevelsBearWhateverIsDoneToThem) {
  const auto first = static_cast<std::uint64_t>(GTEST_FLAG_GET(random_seed));
  for (std::uint64_t seed = first; seed < first + 1000 && !HasFailure(); ++seed) Play(seed);
}

}  // namespace
