/*
 * Plays four thousand seeded boards, stopping after a failure.
 */
#include "support/RandomBoard.h"

namespace {

TEST_F(RandomBoardTest, ThousandsOfBoardsComeToRest) {
  for (std::uint64_t seed = 1000; seed < 5000 && !HasFailure(); ++seed) Play(seed, 6);
}

}  // namespace
