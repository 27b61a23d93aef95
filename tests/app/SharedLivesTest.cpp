// What a player takes from one device to the other in the middle of the game: lives, times, purchases and streaks.
#include "engine/frame/SteppedClock.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/EconomyLedger.h"
#include "store/retention/WelcomeBackGiftManager.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "support/DevicesTest.h"

namespace {

class SharedLivesTest : public DevicesTest {
 protected:
  static constexpr DateTime Noon = std::chrono::sys_days(std::chrono::year(2026) / 3 / 3) + std::chrono::hours(12);

  // All tests begin at a fixed time, so seasons and waiting times do not depend on the day of the
  // run.
  void SetUp() override { Time::UseSteppedClock(Noon); }
  // It waits for the offer and sends the request, but not for the result. Callers look at
  // HasPremium themselves, since a request may also come to nothing.
  void BuyGoldenTicket() {
    ASSERT_TRUE(World->RunUntil([] { return JourneyPassEventManager::CanBeShownAtOutOfMovePanel(); }, 60));
    Signals::Get<RequestedJourneyPassEventPremiumPurchaseStartOperation>().Dispatch({});
  }
  // The time of the last gain is set before the lives are taken, so that the wait for the next
  // life counts from this loss.
  static void LoseLives(int count) {
    Signals::Get<RequestSetHealthLastGained>().Dispatch(Time::Utc());
    Signals::Get<RequestDecreasePlayerHealth>().Dispatch(
        count, DiffInfo{DiffReason::level_end, DiffReasonAction::level_fail}, true);
  }
  static int Lives() { return PlayerHealthSaveData::PlayerHealth(); }
  // The command goes to the simulated server itself, which has to be a Server::Host at this
  // address. The fault names a request and what becomes of it, such as a 503 or a late answer.
  static void AnswerNext(const std::string& fault) {
    std::dynamic_pointer_cast<Server::Host>(Engine::Http::Current().HostOf(Address))->RunCommand("answer " + fault);
  }
  // The device is killed before its saves have reached the server.
  void EndBeforeSavesAreSent() {
    // Only the save is refused. The wait goes on until no other change is unsent, so the server
    // knows what happened but has no save that describes it.
    AnswerNext("putSave 503");
    World->RunUntil([] { return !MarketingSDK::BackendServiceManager().HasUnsentChanges(); }, 10);
  }
};

// The first device still holds the lives from before the purchase and is started first afterwards.
// Its older number must not replace the eight lives.
TEST_F(SharedLivesTest, TheLivesOfAGoldenTicketAreNotTakenBackByTheOtherDevice) {
  LinkBoth(40);
  constexpr DateTime nextSeason = std::chrono::sys_days(std::chrono::year(2026) / 4 / 1);
  for (const bool isSaved : {true, false}) {
    SCOPED_TRACE(isSaved);
    // The second round needs a season without a premium. It starts ten minutes before April, and
    // the 900 seconds skipped below put the purchase five minutes into the new season.
    Time::UseSteppedClock(isSaved ? Noon : nextSeason - std::chrono::minutes(10));
    ASSERT_TRUE(Start("first"));
    Do("away 1");
    Engine::SkipSteppedClock(900);
    ASSERT_TRUE(Start("second"));
    BuyGoldenTicket();
    ASSERT_TRUE(World->RunUntil([] { return JourneyPassEventManager::HasPremium(); }, 30));
    EXPECT_EQ(Lives(), 8);
    JourneyPassEventManager::Instance()->ClaimAllRewards();
    isSaved ? Exchange() : EndBeforeSavesAreSent();
    if (isSaved) FirstFault = "journeyPassAction/info 503";  // the saves tell it, too
    for (const char* device : {"first", "second"}) {
      ASSERT_TRUE(Start(device));
      EXPECT_EQ(Lives(), 8) << device;
      EXPECT_EQ(Owned(), OnServer());
    }
  }
}

TEST_F(SharedLivesTest, LostLivesComeBackAfterTheSameTimeOnEachDevice) {
  LinkBoth();
  for (const bool isSaved : {true, false}) {
    SCOPED_TRACE(isSaved);
    ASSERT_TRUE(Start("first"));
    EXPECT_EQ(Lives(), 5);
    // Three hours separate the first device's visit from the loss, so a waiting time taken from
    // its older state would be clearly wrong.
    Engine::SkipSteppedClock(3 * 3600);
    ASSERT_TRUE(Start("second"));
    LoseLives(3);
    isSaved ? Exchange() : EndBeforeSavesAreSent();
    Engine::SkipSteppedClock(600);
    for (const char* device : {"first", "second"}) {
      ASSERT_TRUE(Start(device));
      EXPECT_EQ(Lives(), 2) << device;
      // With a save, 1800 - 600 = 1200 seconds are left, give or take 180. Without one, the exact
      // moment of the loss is missing, and anything from 1000 to 2600 is accepted.
      const int passed = isSaved ? 600 : 0;
      EXPECT_NEAR(PlayerHealthManager::RemainingTime(), 1800 - passed, isSaved ? 180 : 800) << device;
    }
    // Three lives need 3 * 1800 = 5400 seconds, so 10800 bring back all five for the next round.
    Engine::SkipSteppedClock(3 * 3600);
  }
}

// The hour is won while the clock is five days ahead. Kept as a plain end time, it would last
// 435600 seconds once the clock is right; both devices must show about 3600.
TEST_F(SharedLivesTest, ATimeWonWithAClockThatIsAheadIsNoLongerElsewhere) {
  LinkBoth();
  Time::UseSteppedClock(Noon + std::chrono::days(5));
  ASSERT_TRUE(Start("second", false));
  Signals::Get<RequestUnlimitedHealthBoost>().Dispatch(
      60, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level}, true);
  Exchange();
  Time::UseSteppedClock(Noon + std::chrono::minutes(10));
  for (const char* device : {"second", "first", "second"}) {
    ASSERT_TRUE(Start(device));
    EXPECT_NEAR(PlayerHealthManager::UnlimitedRemainingTime(), 3600, 300) << device;
  }
}

// The first device is away for a month or more in both rounds. Only in the second has the player
// been away himself, as the other device was used a day before the return in the first.
TEST_F(SharedLivesTest, NobodyIsWelcomedBackWhoHasPlayedOnTheOtherDevice) {
  LinkBoth(40);
  ASSERT_TRUE(Start("first"));
  Do("away 1");
  for (const bool isAway : {false, true}) {
    Engine::SkipSteppedClock(30 * 86400);
    if (!isAway) {
      ASSERT_TRUE(Start("second"));
      Earn(10);
      Exchange();
      Engine::SkipSteppedClock(86400);
    }
    // Taken before the start, so a gift given by that start is not older than this. The comparison
    // with isAway checks both that it comes and that it does not.
    const DateTime opened = Time::Utc();
    ASSERT_TRUE(Start("first"));
    EXPECT_EQ(WelcomeBackGiftSaveData::LastWelcomeBackGiftGivenDateTime >= opened, isAway);
    Do("away 1");
  }
}

// Here the player returns into a running level, not through a new start, and the gift is judged
// after the level is lost.
TEST_F(SharedLivesTest, NobodyIsWelcomedBackToALevelWhoHasPlayedOnTheOtherDevice) {
  LinkBoth(40);
  for (const bool isAway : {false, true}) {
    ASSERT_TRUE(StartLevel());
    Do("away 2592000");  // 30 days
    const DateTime returned = Time::Utc();
    // The event's number is a time in milliseconds, one day before the return. With it the player
    // has been away for a day and not for 30.
    const auto yesterday = std::chrono::floor<std::chrono::milliseconds>(returned - std::chrono::days(1));
    const EconomyEvent won{.device = "other", .number = yesterday.time_since_epoch().count(), .key = "coin", .count = 1};
    if (!isAway)
      Send("mutation($events: AWSJSON!) { syncEvents(events: $events) }", "events",
           Engine::WriteJson(std::vector{won}).c_str());
    World->Run(2);
    Game().OnLevelFailed(true);
    World->Run(1);
    Do("tap GameFailPanel/close");
    Exchange();
    EXPECT_EQ(WelcomeBackGiftSaveData::LastWelcomeBackGiftGivenDateTime >= returned, isAway);
  }
}

// News from the other device is fetched first, and the tap that met it is dropped: the name
// changes, but nothing is bought and no level starts. A second tap, with no further news, goes
// through.
TEST_F(SharedLivesTest, WhatTheOtherDeviceHasDoneComesBeforeAPurchaseAndALevel) {
  LinkBoth(42);
  ASSERT_TRUE(World->RunUntil([] { return JourneyPassEventManager::CanBeShownAtOutOfMovePanel(); }, 60));
  RenameElsewhere("Eve");
  World->Run(1);
  Do("away 1");
  BuyGoldenTicket();
  Exchange();
  EXPECT_EQ(GlobalSaveData::Username(), "Eve");
  EXPECT_FALSE(JourneyPassEventManager::HasPremium()) << "the offer may be gone";
  BuyGoldenTicket();
  Exchange();
  EXPECT_TRUE(JourneyPassEventManager::HasPremium());

  Signals::Get<ShowLevelStartPopup>().Dispatch();
  World->Run(1);
  RenameElsewhere("Ann");
  World->Run(1);
  Do("away 1");
  Do("tap confirm");
  Exchange();
  EXPECT_EQ(GlobalSaveData::Username(), "Ann");
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
}

// The save arrives two seconds late, so the tap on play has to wait. Closing the popup meanwhile
// must cancel that tap, even if a new popup is open when the answer comes.
TEST_F(SharedLivesTest, ALevelThatWaitsForTheOtherDeviceIsTheOneThatWasTapped) {
  LinkBoth(42);
  BoosterData& rocket = GlobalSaveData::RocketBooster;
  const auto tapPlay = [&] {
    Signals::Get<ShowLevelStartPopup>().Dispatch();
    World->Run(1);
    AnswerNext("getSave late 2");
    Do("away 1");
    // Set after the second spent away, which would have used up the half second. The boost thus
    // runs at the tap and has ended when the late save arrives.
    rocket.unlimitedTime = Time::Utc() + std::chrono::milliseconds(500);
    Do("tap confirm");
    EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  };
  tapPlay();
  Do("key back");
  World->Run(0.5);
  Signals::Get<ShowLevelStartPopup>().Dispatch();
  World->Run(4);
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu) << "the popup was closed, and opened again";
  Do("key back");
  World->Run(1);

  tapPlay();
  World->Run(4);
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Gameplay);
  EXPECT_TRUE(rocket.isUnlimitedInLevel) << "it ran at the tap";
}

}  // namespace
