/*
 * Plays levels 1 to 20 with a hundred seeds each and demands that every game ends won or out of
 * moves, without errors. ResultOf sums up a game as text, and every fifth seed is then replayed
 * and must give the same text. ChoosePlayer has to precede each game, since the seed also sets the
 * way of playing.
 */
#include <iostream>

#include "support/PlayTest.h"

namespace {

class PlayAllLevelsTest : public PlayTest {
 protected:
  // Every third one makes special pieces of all kinds and fires them.
  void ChoosePlayer(std::uint64_t seed) {
    Player->IsHasty = seed % 2 == 0;
    Player->Strategy = seed % 3 == 0 ? Strategies::ForTheMissions(12) : Strategies::LongestLink;
  }
  std::string ResultOf(BoardState end) {
    const Level& level = *LevelManager::Instance()->CurrentLevel();
    // Taking the story out empties it for the next game, so this is called once after each Play.
    std::string result = Format("{}{}, {} gold, missions", std::exchange(Player->Story, {}), static_cast<int>(end),
                                level.GetLevelEndingGoldAmount());
    for (const auto& mission : level.missions) result += Format(" {}", mission->count);
    return result;
  }
};

TEST_F(PlayAllLevelsTest, EveryLevelEndsAndReplaysIdentically) {
  constexpr int levels = 20, seeds = 100;
  for (int level = 1; level <= levels; ++level) {
    const std::string id = Format("DL{}", level);
    int won = 0;
    std::vector<std::string> results;
    for (std::uint64_t seed = 1; seed <= seeds; ++seed) {
      ChoosePlayer(seed);
      SCOPED_TRACE(Format("{}, seed {}", id, seed));
      Start(id, seed);
      const BoardState end = Player->Play();
      results.push_back(ResultOf(end));
      ASSERT_TRUE(end == BoardState::GameSuccess || end == BoardState::OutOfMove) << static_cast<int>(end);
      won += end == BoardState::GameSuccess;
      ASSERT_TRUE(Errors.empty()) << Errors.front();
      ASSERT_FALSE(HasFailure());
    }
    std::cout << Format("{}: {} won, {} touches on average\n", id, won, Player->Moves / seeds);

    // Replays some levels in another order, to detect state that one level leaves to the next.
    for (std::uint64_t seed = seeds; seed > 0; seed -= 5) {
      ChoosePlayer(seed);
      Start(id, seed);
      ASSERT_EQ(ResultOf(Player->Play()), results[seed - 1]) << id << ", seed " << seed;
    }
    // The replays have added to the count too; without this they would raise the next level's
    // average.
    Player->Moves = 0;
  }
}

}  // namespace
