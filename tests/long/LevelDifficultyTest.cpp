#include <iostream>

#include "engine/base/Text.h"
#include "foundation/config/RemoteConfigs.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "support/PlayTest.h"

// Measures how hard the levels are for players who have neither boosters nor extra moves.

namespace {

constexpr int Beginner = 4, Casual = 6;  // the longest link that they see; a beginner never earns a special piece
constexpr int FirstLevels = 5, EasyLevels = 10, TutorialLevels = 20;

class LevelDifficultyTest : public PlayTest {
 protected:
  struct Result {
    int Won = 0;    // of a hundred games
    int Moves = 0;  // on average
  };

  Result PlayHundredTimes(const std::string& id, int sight) {
    Player->Strategy = Strategies::ForTheMissions(sight);
    Result result;
    for (std::uint64_t seed = 1; seed <= 100; ++seed) {
      const Level& level = Start(id, seed);
      for (int second = 0; second < 600; ++second)
        if (Player->Play(1) == BoardState::OutOfMove || level.IsAllMissionsCompleted()) break;
      result.Won += level.IsAllMissionsCompleted();
    }
    result.Moves = (std::exchange(Player->Moves, 0) + 50) / 100;
    std::cout << Format("{}, links of up to {}: {} won, {} moves\n", id, sight, result.Won, result.Moves);
    return result;
  }

  static std::vector<std::string> Order() {
    Engine::Loop::Of<RemoteConfigManager>().Initialize();
    const auto ids = Engine::Split(RemoteConfigs::LevelOrder, ',');
    return {ids.begin(), ids.begin() + TutorialLevels};
  }
};

TEST_F(LevelDifficultyTest, ABeginnerHardlyLosesTheFirstLevels) {
  const std::vector<std::string> order = Order();
  for (int i = 0; i < FirstLevels; ++i) EXPECT_GE(PlayHundredTimes(order.at(i), Beginner).Won, 95) << order[i];
}

TEST_F(LevelDifficultyTest, DifficultyRisesGraduallyAndHardLevelsAreMarked) {
  int number = 0;
  for (const std::string& id : Order()) {
    SCOPED_TRACE(id);
    ++number;
    const Result result = PlayHundredTimes(id, Casual);
    if (LevelManager::Instance()->CurrentLevel()->difficulty == Game::Level::LevelDifficulty::N) {
      EXPECT_GE(result.Won, number <= EasyLevels ? 92 : 80);
      EXPECT_LE(result.Moves, number <= FirstLevels ? 10 : 18);
    } else {
      EXPECT_GE(result.Won, 35);
      EXPECT_LT(result.Won, 80);
    }
  }
}

}  // namespace
