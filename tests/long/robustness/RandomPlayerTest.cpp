// KNOTWELL_SEEDS=FIRST-LAST plays other seeds, and KNOTWELL_TRACE=1 prints every action and the log.
#include <iostream>

#include "long/robustness/CrashReporter.h"
#include "long/robustness/RandomPlayer.h"
#include "player/GlobalSaveData.h"
#include "support/RecordedAnalytics.h"

namespace {

class RandomPlayerTest : public RandomPlayer, public testing::WithParamInterface<int> {};

TEST_P(RandomPlayerTest, IsNeverStuckAndCausesNoError) {
  using namespace std::chrono_literals;
  // Seconds of play, so 15 * 60 is a quarter of an hour. PlayedSeconds is compared with it only
  // between rounds, so the last round always runs to its end and the total goes somewhat past it.
  constexpr double Duration = 15 * 60;
  const int seed = GetParam();
  const std::string name = Format("random player with KNOTWELL_SEEDS={}", seed);
  const CrashReporter reporter(name);
  SCOPED_TRACE(name);

  // This comes before the first Pick, since the saves, the clock and each later action draw from
  // the same random source and a seed must repeat the whole run.
  Seed(seed);
  const SavedPlayer players[] = {{},
                                 {.Level = 2 + Pick(16), .Gold = 1000, .Stars = 5},
                                 {.Level = 18 + Pick(16), .Gold = 30'000, .Stars = 40},
                                 {.Level = 34 + Pick(70), .Gold = 0, .Lives = 1},
                                 {.Level = 34 + Pick(200), .Gold = 2500, .Stars = 900, .WinStreak = 2},
                                 {.Level = 248 + Pick(100), .Gold = 100'000, .Stars = 10, .WinStreak = 9},
                                 {.Level = LastLevel, .Gold = 5000, .Stars = 900}};
  // The start is a random minute in the four weeks from 2 March 2026, and the offset begins at -11
  // hours.
  Time::UseSteppedClock(std::chrono::sys_days(2026y / 3 / 2) + std::chrono::minutes(Pick(28 * 24 * 60)),
                        std::chrono::hours(Pick(25) - 11));
  // Seeds 1 to 7 use each row once: seed 1 takes the second row and seed 7, with remainder 0, the
  // new player.
  ASSERT_NO_FATAL_FAILURE(CreateSave(players[seed % std::size(players)]));
  HasOtherDevice = seed % 2;
  FrameSeconds = seed % 3 ? 1.0f / 30 : 1.0f / 60;
  ASSERT_TRUE(Launch());

  RecordedAnalytics analytics;
  const int firstLevel = GlobalSaveData::Level();
  while (PlayedSeconds < Duration) {
    for (int actions = 20 + Pick(200); actions > 0; --actions) {
      ActOnce();
      ASSERT_THAT(TakeOwnErrors(), testing::IsEmpty()) << LastActions();
      ASSERT_TRUE(NoBalanceIsNegative()) << LastActions();
      // Catches non-fatal failures from the helpers, which would not end the test by themselves.
      ASSERT_FALSE(HasFailure()) << LastActions();
    }
    ASSERT_TRUE(analytics.EconomyAddsUp()) << LastActions();
    ASSERT_TRUE(GoHome()) << LastActions();
    // A random action may have left the network bad, and the balances are compared through it.
    Weather->Calm();
    ASSERT_TRUE(ServerHasTheSameBalances()) << LastActions();
    if (Pick(2)) ASSERT_TRUE(GoIntoLevel()) << LastActions();
    ASSERT_THAT(TakeOwnErrors(), testing::IsEmpty()) << LastActions();
    // Each round's economy is added up on its own.
    analytics.Clear();
  }
  std::cout << Format("Seed {} played {} s, from level {} to {}, with {} restarts\n", seed, std::lround(PlayedSeconds),
                      firstLevel, GlobalSaveData::Level(), Launches);
}

using FirstStartTest = ExploringTest;

// The navigation bar is still sliding out when the first level begins.
TEST_F(FirstStartTest, ATabTappedAsTheFirstLevelBeginsDoesNotHideTheTutorialsButton) {
  CreateSave({});
  ASSERT_TRUE(Launch());
  for (const Target& target : FindTargets())
    if (target.Path.ends_with("/tab4")) Tap(target.Point);
  ASSERT_TRUE(IsInLevel());
  Do("autoplay");
  EXPECT_TRUE(GoHome()) << LastActions();
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomPlayerTest, RandomPlayer::Seeds(7), testing::PrintToStringParamName());

}  // namespace
