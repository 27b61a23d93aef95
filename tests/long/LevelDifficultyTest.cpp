#include <iostream>

#include "foundation/config/RemoteConfigs.h"
#include "guidance/tutorials/TutorialSaveData.h"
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
};

TEST_F(LevelDifficultyTest, ABeginnerHardlyLosesTheFirstLevels) {
  for (int number = 1; number <= FirstLevels; ++number)
    EXPECT_GE(PlayHundredTimes(Format("DL{}", number), Beginner).Won, 95) << number;
}

TEST_F(LevelDifficultyTest, ACasualPlayerWinsEachTutorialLevelNineTimesInTen) {
  for (int number = 1; number <= TutorialLevels; ++number) {
    const std::string id = Format("DL{}", number);
    SCOPED_TRACE(id);
    TutorialSaveData::IsPropellerTutorialCompleted = number >= RemoteConfigs::PropellerUnlockLevel;
    const Result result = PlayHundredTimes(id, Casual);
    EXPECT_GT(result.Won, number <= EasyLevels ? 92 : 90);
    if (number < TutorialLevels) EXPECT_LE(result.Moves, number <= FirstLevels ? 10 : 18);
  }
}

}  // namespace
