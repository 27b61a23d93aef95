/*
 * Plays daily gifts, welcome-back gifts and milestone rewards through the running game: a test
 * restarts it at a chosen moment, taps or sends signals, lets the world run, then compares save
 * data, gold and screen texts. Gold is read before the steps under test, since the expected sums
 * are counted from that start. Days are numbers given to Day, and negative ones lie before day 0.
 * Save data outlives a restart, so the order of the steps inside a test matters: later days build
 * on what earlier ones claimed.
 */
#include "engine/device/DeviceState.h"
#include "engine/objects/Scenes.h"
#include "foundation/signals/OfferSignals.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "store/retention/DailyRewardManager.h"
#include "store/retention/MilestoneRewards.h"
#include "store/retention/MilestoneRewardsManager.h"
#include "store/retention/WelcomeBackGiftManager.h"
#include "support/RecordedAnalytics.h"
#include "support/StoreFixture.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;

class GiftsTest : public StoreFixture {
 protected:
  void RestartOn(int day, std::chrono::minutes timeOfDay) { Restart(Day(day, timeOfDay)); }
  // Leaves the game as a player does, and returns on that day.
  void ReturnOn(int day, std::chrono::minutes timeOfDay = 12h) {
    // The short absence comes first because a welcome-back gift is measured from the moment the
    // player left; a restart alone does not count as leaving.
    Do("away 1");
    RestartOn(day, timeOfDay);
    World->Run(1);
  }
  static int DailyIndex() { return DailyRewardManager::CalculateCurrentRewardIndex(true); }
};

TEST_F(GiftsTest, TheDailyCycleRunsByCalendarDay) {
  // One minute before the gift changes at 09:00, so that the test can cross the change with a run
  // of 60 seconds.
  RestartOn(0, 8h + 59min);
  RecordedAnalytics analytics;
  const int bombs = GlobalSaveData::BombBooster.boosterCount, gold = Gold();
  Tap("tab0");
  Tap("claimGift");
  // Asks a second time for the gift that the tap has just given; the count of bombs may still rise
  // by one only.
  Send<DailyRewardIsTakenSignal>();
  EXPECT_EQ(GlobalSaveData::BombBooster.boosterCount, bombs + 1) << "a gift is given once";
  EXPECT_NEAR(DailyRewardManager::RemainingTime(), 55, 5);
  World->Run(60);
  EXPECT_EQ(TextOf("StorePanel", "daily/slide/card/amount"), "250");
  Tap("claimGift");
  World->Run(2);
  EXPECT_EQ(Gold(), gold + 250);
  EXPECT_EQ(TextOf("StorePanel", "gold/label"), std::to_string(Gold()));
  EXPECT_TRUE(analytics.EconomyAddsUp());

  // The second gift was taken after 09:00 on day 0, and its day lasts until 09:00 on day 1, so at
  // 08:00 it still counts as claimed.
  RestartOn(1, 8h);
  EXPECT_TRUE(DailyRewardSaveData::IsDailyRewardClaimed);
  RestartOn(2, 10h);
  EXPECT_FALSE(DailyRewardSaveData::IsDailyRewardClaimed);
  // After 09:00 on day 0 the index was 1. Day 1 would have been 2 and was skipped, so day 2 has 3.
  EXPECT_EQ(DailyIndex(), 3) << "a skipped day moves the cycle on";

  // Two days in seconds. The cycle has four steps, so index 3 moves to (3 + 2) % 4 = 1.
  Do("away 172800");
  Tap("tab0");
  EXPECT_EQ(DailyIndex(), 1) << "also while the game is running";
  Tap("claimGift");
  World->Run(1.1);
  EXPECT_TRUE(DailyRewardSaveData::IsDailyRewardClaimed);

  RestartOn(-30, 10h);
  // In C++ the remainder of a negative number is not positive, so a day before the start of the
  // cycle could yield a negative index if it were not brought back into 0 to 3.
  EXPECT_THAT(DailyIndex(), testing::AllOf(testing::Ge(0), testing::Lt(4))) << "a clock that was set back";
}

TEST_F(GiftsTest, TheOpenPageOffersOnlyTheGiftOfTheDayAndOnlyUntilADeviceTakesIt) {
  RestartOn(0, 8h + 59min);
  const int bombs = GlobalSaveData::BombBooster.boosterCount, gold = Gold();
  Tap("tab0");
  EXPECT_EQ(TextOf("StorePanel", "daily/slide/card/amount"), "x1");
  // Moves the clock to 09:00 without running the world, so the tap meets a page that still showed
  // the bomb. The player must get the gift of the new day, 250 gold, and no bomb.
  Engine::SkipSteppedClock(std::chrono::duration<double>(Day(0, 9h) - Time::Utc()).count());
  Do("tap claimGift");
  World->Run(2);
  EXPECT_EQ(GlobalSaveData::BombBooster.boosterCount, bombs);
  EXPECT_EQ(Gold(), gold + 250);
  EXPECT_TRUE(DailyRewardSaveData::IsDailyRewardClaimed);

  RestartOn(1, 10h);
  Tap("tab0");
  const Object& button = Part("StorePanel", "daily/slide/card/claimGift");
  EXPECT_TRUE(button.IsActive());
  DailyRewardSaveData::IsDailyRewardClaimed = true;  // by another device
  World->Run(1.1);
  EXPECT_FALSE(button.IsActive());
}

TEST_F(GiftsTest, TheNextDailyGiftComesWhateverTheClockShowedAtTheLastOne) {
  // A failed ASSERT leaves only this lambda, not the test that calls it.
  const auto takeAt = [this](DateTime utc, std::chrono::hours zone) {
    ASSERT_TRUE(RestartAt(utc, zone));
    Send<DailyRewardIsTakenSignal>();
    ASSERT_TRUE(DailyRewardSaveData::IsDailyRewardClaimed);
  };
  // The claim is stored for day 40. Back on day 0 it still counts as taken, but day 1 must bring a
  // gift and not wait until day 41.
  takeAt(Day(40, 10h), {});  // the clock was ahead
  ASSERT_TRUE(RestartAt(Day(0, 10h)));
  EXPECT_TRUE(DailyRewardSaveData::IsDailyRewardClaimed);
  ASSERT_TRUE(RestartAt(Day(1, 10h)));
  EXPECT_FALSE(DailyRewardSaveData::IsDailyRewardClaimed);

  // 20:00 UTC on day 1 is 10:00 on day 2 in zone +14. The next start, 26 hours later at 22:00 UTC
  // in zone -12, is again 10:00 on day 2 by local time, yet a new gift is due.
  takeAt(Day(2, -4h), 14h);  // at 10:00, before a flight to the west
  ASSERT_TRUE(RestartAt(Day(2, 22h), -12h));
  EXPECT_FALSE(DailyRewardSaveData::IsDailyRewardClaimed);

  takeAt(Day(10, 10h), {});
  for (const int day : {9, 10}) {  // the clock is set back and forward again
    ASSERT_TRUE(RestartAt(Day(day, 11h)));
    EXPECT_TRUE(DailyRewardSaveData::IsDailyRewardClaimed);
  }
  ASSERT_TRUE(RestartAt(Day(11, 10h)));
  EXPECT_FALSE(DailyRewardSaveData::IsDailyRewardClaimed);

  takeAt(Day(20, 10h), {});
  Engine::SkipSteppedClock(3 * 86400);  // another device takes the last gift of these days
  DailyRewardSaveData::DailyRewardClaimTime = Time::Utc();
  // The own clock shows day 23 here, so the stored gift day is one ahead. The countdown signal
  // must not free the gift again, although three days have passed since this device's own claim.
  DailyRewardSaveData::LastGiftDay = Day(24, 0min);
  Send<DailyRewardCountdownFinishedSignal>();
  EXPECT_TRUE(DailyRewardSaveData::IsDailyRewardClaimed);
}

TEST_F(GiftsTest, OddDailySettingsGiveNoWrongGift) {
  SetRemote("DailyRewardCollectTime", "25:00");
  RestartOn(0, 23h);
  Send<DailyRewardIsTakenSignal>();
  // An hour of 25 does not exist. At 23:00 about 59 minutes remain, so the setting acts as 23:59.
  EXPECT_NEAR(DailyRewardManager::RemainingTime(), 59 * 60, 5);

  // The first list is too short for the cycle and the second ends in a type that is refused.
  // Either one logs a single error, hides the daily section and gives no gold, even when the
  // signal is sent.
  for (const char* types : {"1", "1,1,1,99"}) {
    SCOPED_TRACE(types);
    SetRemote("DailyRewardTypes", types);
    RestartOn(2, 12h);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("DailyRewardTypes")));
    const int gold = Gold();
    Tap("tab0");
    Send<DailyRewardIsTakenSignal>();
    EXPECT_FALSE(Part("StorePanel", "daily").IsActive());
    EXPECT_EQ(Gold(), gold);
  }
}

TEST_F(GiftsTest, AWelcomeBackGiftNeedsAWeekAwayAndAnOnlineStartSinceTheLastOne) {
  RestartOn(0, 12h);
  GlobalSaveData::_level = 11;
  EXPECT_FALSE(WelcomeBackGiftManager::Instance()->CanShowWelcomeBackGift()) << "the game was never left";
  const int gold = Gold();
  // Six days and 23 hours after leaving, one hour short of the week.
  ReturnOn(7, 11h);
  EXPECT_FALSE(MenuRewardsManager::IsShowingAnyRewards());

  // Fifteen days away bring 1000 gold and 180 minutes of unlimited lives, and use up the right to
  // a further gift.
  ReturnOn(22);
  EXPECT_EQ(Gold(), gold + 1000);
  EXPECT_NEAR(PlayerHealthManager::UnlimitedRemainingTime(), 180 * 60, 5);
  CollectRewards();
  EXPECT_FALSE(WelcomeBackGiftManager::CanArrangeNotification());

  ReturnOn(60);
  EXPECT_EQ(Gold(), gold + 1000) << "this start only restores the right to a gift";
  EXPECT_TRUE(WelcomeBackGiftManager::CanArrangeNotification());
  // 45 days away bring 2000 gold, twice the gift for 15 days, so the sum is 1000 + 2000.
  ReturnOn(105);
  EXPECT_EQ(Gold(), gold + 3000);
  for (int start = 0; start < 2; ++start) {
    RestartOn(105, 13h + 1h * start);
    World->Run(1);
  }
  EXPECT_EQ(Gold(), gold + 3000) << "killing the game does not repeat the gift";
}

TEST_F(GiftsTest, WhoComesBackToTheRunningGameIsWelcomedAtTheNextRest) {
  RestartOn(0, 12h);
  GlobalSaveData::_level = 60;
  const int gold = Gold();
  ASSERT_TRUE(StartLevel());
  Do("away 1296000");  // 15 days
  // A second, short absence must not wipe out the gift that the long one has earned and that still
  // waits for the level to end.
  Do("away 60");
  World->Run(2);
  EXPECT_EQ(Gold(), gold) << "the level goes on";
  Game().OnLevelFailed(true);
  World->Run(1);
  Do("tap GameFailPanel/close");
  CollectRewards();
  EXPECT_EQ(Gold(), gold + 1000);

  ASSERT_TRUE(StartLevel());
  Do("away 2592000");
  World->Run(2);
  // The clock stands near day 45 after 15 and 30 days away. Day 47 adds only two days, so the 2000
  // gold can come only from the absence during the level.
  ReturnOn(47);  // the gift also waits when the game is closed in the level
  CollectRewards();
  EXPECT_EQ(Gold(), gold + 3000);
  Do("away 60");
  World->Run(3);
  EXPECT_EQ(Gold(), gold + 3000);
}

TEST_F(GiftsTest, AnAbsenceIsCountedBeforeTheGameLoadsWhateverHappensMeanwhile) {
  RestartOn(0, 12h);
  GlobalSaveData::_level = 60;
  int gold = Gold(), day = 0;
  for (const char* interruption : {"away 1", "quit"}) {
    SCOPED_TRACE(interruption);
    Do("away 1");
    Kill();
    Time::UseSteppedClock(Day(day += 18));
    Engine::Scenes::Load(Engine::Scenes::Loading);
    World->Run(1);
    // The game has not got past loading, so the interruption below happens before the absence
    // could be rewarded. It must not replace the earlier time of leaving, or the 18 days would be
    // lost.
    ASSERT_EQ(GameStatus::CurrentGameState, GameState::None);
    Do(interruption);
    if (interruption == std::string("quit")) Kill();
    Start();
    CollectRewards();
    EXPECT_EQ(Gold(), gold += 1000);
    // Together 100000 seconds, a little over a day. The next round still has more than 16 days
    // away.
    for (int i = 0; i < 2; ++i) Do("away 50000");  // like an online start, this restores the right to a gift
  }
}

TEST_F(GiftsTest, MilestonesAreGivenOnePerPassAndAMalformedPairIsSkipped) {
  SetRemote("MilestoneRewardsActive", "true");
  // Each pair is a step and the level that must be won for it. At level 4 the levels up to 3 are
  // won, so step 1 pays 200 on the first start and step 2 pays 250 on the next, while step 3 waits
  // for level 4.
  SetRemote("MilestoneRewardsLevels", "1_2,2_3,3_4");
  StartAtLevel(4);
  const int gold = Gold();
  CollectRewards();
  World->Run(2);
  EXPECT_EQ(Gold(), gold + 200);
  Restart();
  CollectRewards();
  EXPECT_EQ(Gold(), gold + 450);
  EXPECT_FALSE(MilestoneRewardsManager::CanShowMilestoneRewards()) << "level 4 has not been won";

  MilestoneRewardsSaveData::LastWonMilestoneReward = 6;
  // The unreadable pair is logged and passed over, and step 7, the next after 6, is reached
  // because level 3 is won. It is marked as won although it pays nothing, so it does not come up
  // again.
  MilestoneRewardsRemoteSettings::MilestoneRewardsLevels = "x_1,7_3";
  EXPECT_TRUE(MilestoneRewardsManager::CanShowMilestoneRewards());
  MilestoneRewardsManager::Instance()->ShowMilestoneRewards();
  EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("x_1")));
  EXPECT_EQ(MilestoneRewardsSaveData::LastWonMilestoneReward, 7);
  EXPECT_EQ(Gold(), gold + 450) << "step 7 has no rewards";
}

}  // namespace
