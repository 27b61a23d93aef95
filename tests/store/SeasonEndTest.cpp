// The season pass at the end of a month, with the server that players have.
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "support/StoreFixture.h"

namespace {

// Plays over the midnight at which one season ends and the next begins. A test starts ten minutes
// before the end, in a joined season whose rewards so far are claimed, and then lets the end fall
// into a purchase, an open popup or a restart.
class SeasonEndTest : public StoreFixture {
 protected:
  // An argument for Day and not a date of the month: the season ends at minute 0 of
  // Day(LastDayOfMarch + 1).
  static constexpr int LastDayOfMarch = 29;

  // The server flag and the clock come before StartAtLevel, so that the game already starts with
  // them. 23 * 60 + 50 minutes is 23:50. Two tests call this again after wiping the data root, to
  // begin another round from nothing.
  void SetUp() override {
    UsesServer = true;
    Time::UseSteppedClock(Day(LastDayOfMarch, std::chrono::minutes(23 * 60 + 50)));
    StartAtLevel(40);
    ASSERT_TRUE(World->RunUntil([] { return Season().has_value(); }, 20));
    JourneyPassEventManager::SetTutorialShown();
    JourneyPassEventManager::Join();
    Pass().ProcessGainedPoints(5);
    Pass().ClaimAllRewards();
    _march = Season()->eventId;
  }
  static std::optional<JourneyPassEventData>& Season() { return JourneyPassEventSaveData::JourneyPassEventData; }
  static JourneyPassEventManager& Pass() { return *JourneyPassEventManager::Instance(); }

  // Takes a moment relative to the end, negative for before it, and works out the way there from
  // the current game clock. At 23:50 a value of -30 runs 600 - 30 = 570 seconds, and a later call
  // with -2 runs just the rest.
  void RunUntil(double secondsAfterTheEnd) {
    const DateTime end = Day(LastDayOfMarch + 1, std::chrono::minutes(0));
    World->Run(std::chrono::duration<double>(end - Time::Utc()).count() + secondsAfterTheEnd);
  }
  // Leaves the purchase open in the store, so that the test decides when it is confirmed. The
  // result goes to _results, where a second answer would show as a second entry.
  void BeginPurchase() {
    Signals::Get<RequestedJourneyPassEventPremiumPurchaseStartOperation>().Dispatch(
        {this, [this](bool isSuccess) { _results.push_back(isSuccess); }});
    World->Run(0.5);
  }
  // The restart checks that the premium was saved and that the backend knows of it too, not just
  // the running game.
  void ExpectPremiumInApril() {
    EXPECT_TRUE(World->RunUntil([] { return JourneyPassEventManager::HasPremium(); }, 60));
    EXPECT_NE(Season()->eventId, _march);
    EXPECT_TRUE(Pending().empty());
    EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 8);
    Restart();
    World->Run(15);
    EXPECT_TRUE(JourneyPassEventManager::HasPremium());
    EXPECT_TRUE(Season()->hasPremiumStatusFromBackend);
  }

  std::string _march;
  std::vector<bool> _results;
};

TEST_F(SeasonEndTest, APremiumThatIsPaidAfterTheEndWaitsForTheNextSeason) {
  for (const bool isInBackground : {false, true}) {
    SCOPED_TRACE(isInBackground ? "in the background" : "open");
    if (isInBackground) {
      Kill();
      std::filesystem::remove_all(Engine::DataRoot());
      SetUp();
    }
    _results.clear();
    BeginPurchase();
    if (isInBackground)
      Do("away 900");
    else
      World->Run(900, 0.1f);
    EXPECT_FALSE(JourneyPassEventManager::CanBeShownAtOutOfMovePanel() && Season()->eventId == _march);
    // 15 minutes from 23:50 lead past midnight, so the payment falls into the next season. The
    // buyer hears false once, because the season that was asked for did not get the premium.
    Do("tap confirmPurchase");
    WaitForDisk();
    EXPECT_THAT(_results, testing::ElementsAre(false));
    ExpectPremiumInApril();
  }
}

TEST_F(SeasonEndTest, APremiumOfTheLastSecondLeadsToTheRewardsOfItsSeason) {
  Pass().ProcessGainedPoints(30);
  const int rewards = Season()->GetUnClaimedRewardCount();
  RunUntil(-30);
  Do("key back");  // closes an invitation
  World->Run(1);
  Tap("JourneyPassEventButton");
  Tap("activation/button");
  RunUntil(-2);
  Tap("JourneyPassEventPremiumActivatePopup/popup/content/buy");
  RunUntil(-0.5);
  Do("tap confirmPurchase");
  WaitForDisk();
  EXPECT_GT(Season()->GetUnClaimedRewardCount(), rewards);
  // Passes the end while the success popup is still open. The popups that follow must then lead to
  // the rewards of the old season and not to the usual popup.
  RunUntil(0.5);
  Tap("StoreSuccessPopup/confirm");
  Tap("JourneyPassEventPremiumRewardsPopup/claim");
  ASSERT_TRUE(WaitFor("JourneyPassEventCollectPreviousRewardsPopup"));
  EXPECT_FALSE(IsOpen("JourneyPassEventPopup"));
  Tap("JourneyPassEventCollectPreviousRewardsPopup/confirm");
  CollectRewards();
}

TEST_F(SeasonEndTest, TheInvitationLeadsToWhatHasBecomeOfTheSeason) {
  for (const bool hasRewards : {true, false}) {
    // SetUp has claimed what its 5 points gave, so without these 30 there is nothing to collect
    // and the invitation leads to the new season.
    if (hasRewards) Pass().ProcessGainedPoints(30);
    RunUntil(-30);
    Do("key back");  // closes another invitation
    World->Run(1);
    Signals::Get<RequestShowJourneyPassEventStartPopup>().Dispatch();
    RunUntil(5);
    Tap("JourneyPassEventStartPopup/confirm");
    EXPECT_EQ(IsOpen("JourneyPassEventCollectPreviousRewardsPopup"), hasRewards);
    EXPECT_EQ(IsOpen("JourneyPassEventPopup"), !hasRewards);
    if (!hasRewards) EXPECT_TRUE(Season()->eventId != _march && Season()->isJourneyPassEventPopupTutorialShown);
    Kill();
    std::filesystem::remove_all(Engine::DataRoot());
    SetUp();
  }
}

TEST_F(SeasonEndTest, APremiumThatIsPaidWhileTheGameIsClosedGoesToTheNextSeason) {
  BeginPurchase();
  Engine::ProductStore::Current().Bought.Clear();  // the game dies before it hears of the sale
  Engine::ProductStore::Current().Answer(true);
  Restart(Day(LastDayOfMarch + 1));
  ExpectPremiumInApril();
}

TEST_F(SeasonEndTest, NothingOfASeasonIsSoldAfterItsEndAndTheNextOneBegins) {
  EXPECT_TRUE(JourneyPassEventManager::CanBeShownAtOutOfMovePanel());
  World->Run(600, 0.1f);
  EXPECT_TRUE(World->RunUntil([this] { return Season() && Season()->eventId != _march; }, 60));
}

TEST_F(SeasonEndTest, OneStartWithAWrongClockCostsNeitherPointsNorPremium) {
  BeginPurchase();
  Do("tap confirmPurchase");
  WaitForDisk();
  Pass().ProcessGainedPoints(4);
  WaitForDisk();
  const int points = Season()->GetCurrentStateMinifiedData().CollectedPoint, index = Season()->currentStepIndex;
  const int rewards = Season()->GetUnClaimedRewardCount();
  const DateTime now = Time::Utc();
  Restart(now + std::chrono::days(30));
  World->Run(10);
  ASSERT_TRUE(IsOpen("JourneyPassEventCollectPreviousRewardsPopup"));
  Do("key back");  // collects
  EXPECT_FALSE(IsOpen("GameQuitPopup"));
  World->Run(10);
  EXPECT_FALSE(JourneyPassEventSaveData::PreviousJourneyPassEventData);

  // Two minutes later is still before midnight, so the old season is running again and has to come
  // back with its step, points and premium. The rewards collected under the wrong clock need not
  // be open again, hence the check for at most the earlier number.
  Restart(now + std::chrono::minutes(2));
  ASSERT_TRUE(World->RunUntil([this] { return Season() && Season()->eventId == _march; }, 60));
  EXPECT_TRUE(JourneyPassEventManager::HasPremium());
  EXPECT_TRUE(Season()->hasPremiumStatusFromBackend);
  EXPECT_EQ(Season()->currentStepIndex, index);
  EXPECT_EQ(Season()->GetCurrentStateMinifiedData().CollectedPoint, points);
  EXPECT_LE(Season()->GetUnClaimedRewardCount(), rewards) << "nothing is paid twice";
}

}  // namespace
