/*
 * Plays levels with a simulated player whose strategy is limited by the longest link it sees, and
 * holds the share of wins against bounds. The first two tests play a hundred seeded games a level
 * through PlayHundredTimes. The third plays single trials with and without a losing streak. The
 * printed figures help when a bound fails.
 */
#include <iostream>
#include <map>

#include "app/debug/autoplay/LevelTrials.h"
#include "foundation/config/RemoteConfigs.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "player/GlobalSaveData.h"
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
      // Missions are checked after each step, so no moves are counted beyond their completion. A
      // game undecided after 600 steps counts as lost unless its missions are complete.
      for (int second = 0; second < 600; ++second)
        if (Player->Play(1) == BoardState::OutOfMove || level.IsAllMissionsCompleted()) break;
      result.Won += level.IsAllMissionsCompleted();
    }
    // Takes the moves of all hundred games and resets the counter for the next call. Adding 50
    // rounds to the nearest whole: 1749 moves give 17, 1750 give 18.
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
    // Level 20 has no limit on moves; levels 6 to 19 may average 18.
    if (number < TutorialLevels) EXPECT_LE(result.Moves, number <= FirstLevels ? 10 : 18);
  }
}

TEST_F(LevelDifficultyTest, AfterThreeLossesACasualPlayerWinsVeryHardLevels) {
  TutorialSaveData::IsPropellerTutorialCompleted = true;
  int games = 0;
  std::map<int, int> won;  // by losses in a row
  // Runs from 66 to 648, which is 98 levels, less the nine divisible by 20. With 89 games the
  // bounds are at most 21 wins without losses and at least 30 after three.
  for (int number = 66; number <= 650; number += 6) {
    const std::string id = Format("DL{}", number);
    if (number % 20 == 0) continue;  // a bonus level
    ++games;
    for (const int losses : {0, 3}) {
      // Set before Start, so that the move count read from the level can depend on the streak.
      GlobalSaveData::_loseStreakCount = losses;
      const int moves = Start(id).maxMoveCount;
      won[losses] += LevelTrials::Play(*World, id, 1, moves, Strategies::Casual()).End == LevelTrials::End::Won;
    }
  }
  std::cout << Format("{} games: {} won, {} after losses\n", games, won[0], won[3]);
  EXPECT_LT(won[0], games / 4);
  EXPECT_GT(won[3], games / 3);
}

}  // namespace
