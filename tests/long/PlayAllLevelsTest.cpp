#include <chrono>
#include <iostream>

#include "support/PlayTest.h"

namespace {

class PlayAllLevelsTest : public PlayTest {};

TEST_F(PlayAllLevelsTest, EveryLevelComesToItsEnd) {
  constexpr int levels = 20, seeds = 100;
  BoardAudit audit;
  for (int level = 1; level <= levels; ++level) {
    const std::string id = Format("DL{}", level);
    int won = 0;
    for (std::uint64_t seed = 1; seed <= seeds; ++seed) {
      Player->IsHasty = seed % 2 == 0;
      SCOPED_TRACE(Format("{}, seed {}", id, seed));
      Start(id, seed);
      const BoardState end = Player->Play();
      ASSERT_TRUE(end == BoardState::GameSuccess || end == BoardState::OutOfMove) << static_cast<int>(end);
      won += end == BoardState::GameSuccess;
      ASSERT_TRUE(Errors.empty()) << Errors.front();
      ASSERT_FALSE(HasFailure());
    }
    std::cout << Format("{}: {} won, {} moves on average\n", id, won, std::exchange(Player->Moves, 0) / seeds);
  }
}

// How much sooner than a player a machine is through.
TEST_F(PlayAllLevelsTest, ALevelIsPlayedMuchFasterThanInRealTime) {
  const auto begin = std::chrono::steady_clock::now();
  const double start = Time::Now();
  for (std::uint64_t seed = 1; seed <= 20; ++seed) {
    Start("DL5", seed);
    Player->Play();
  }
  const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - begin;
  const double times = (Time::Now() - start) / taken.count();
  std::cout << Format("{} times as fast as real time\n", static_cast<int>(times));
  EXPECT_GT(times, 100);  // 300 and more on a machine with nothing else to do
}

}  // namespace
