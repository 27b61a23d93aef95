/*
 * Plays random boards for seeds 1 to 60, stopping after the first seed that fails.
 */
#include "support/RandomBoard.h"

namespace {

TEST_F(RandomBoardTest, BoardsOfAllShapesComeToRest) {
  for (std::uint64_t seed = 1; seed <= 60 && !HasFailure(); ++seed) Play(seed, 4);
}

}  // namespace
