// The season pass as the player uses it, from the first visit to the next season.
#include "engine/draw/Screen.h"
#include "events/framework/AEventButton.h"
#include "foundation/enums/GameState.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "store/season_pass/JourneyPassEventRewardUIItem.h"
#include "store/season_pass/JourneyPassPopupProperties.h"
#include "support/LiveServer.h"
#include "support/ShowsScreen.h"
#include "support/StoreFixture.h"
#include "ui/menu/home/MainMenuPanel.h"

namespace {

// Runs the season pass through its popups against a simulated server. Many checks concern
// UIFrame->IsBlocked: the opening of the popup locks the input while it plays, and each way out of
// it has to release that lock.
class SeasonPassScreensTest : public StoreFixture {
 protected:
  static std::optional<JourneyPassEventData>& Season() { return JourneyPassEventSaveData::JourneyPassEventData; }
  static JourneyPassEventManager& Pass() { return *JourneyPassEventManager::Instance(); }
  static constexpr const char* Popup = "JourneyPassEventPopup";

  // The first start just brings the save to level 40. After Kill, the tutorial flag and the server
  // are put in place before the second start, so that the game finds both when it asks for its
  // season. A test that kills the game again has to emplace a new server too.
  void BeginWithSeason(bool hasTutorials) {
    StartAtLevel(40);
    Kill();
    TutorialManager::AreTutorialsDisabled = !hasTutorials;
    _server.emplace(*World);
    Start();
    ASSERT_TRUE(World->RunUntil([] { return Season().has_value(); }, 20));
  }
  void OpenPopup() {
    Do("tap JourneyPassEventButton");
    ASSERT_TRUE(World->RunUntil([] { return IsOpen(Popup); }, 5));
  }
  // Input is free again when the opening is over.
  bool WaitForFreeInput() {
    return World->RunUntil([] { return !UIFrameHelper::UIFrame->IsBlocked(); }, 30);
  }

  std::optional<LiveServer> _server;
};

TEST_F(SeasonPassScreensTest, ASeasonFromTheFirstPointToTheClaimOfEverythingAndTheNextOne) {
  ShowsScreen("JourneyPassEventPopup");
  ShowsScreen("JourneyPassEventStartPopup");
  ShowsScreen("JourneyPassEventPremiumActivatePopup");
  ShowsScreen("JourneyPassEventPremiumRewardsPopup");
  ShowsScreen("JourneyPassEventCollectPreviousRewardsPopup");
  BeginWithSeason(false);
  Tap("JourneyPassEventButton");
  const AEventButton& button = *MainMenuPanel::GetEventButton(KnotwellEventType::JourneyPassEvent);
  EXPECT_TRUE(button.HasClaim() && !button.HasSign()) << "the first reward waits";
  Pass().IsAutoUIActive = true;  // as if it had opened by itself, as the last popup that may
  while (EventSystemController::TakeRoomForPopup()) continue;
  Tap("JourneyPassEventStartPopup/confirm");
  ASSERT_TRUE(WaitFor(Popup) && WaitForFreeInput());
  Do("key back");
  World->Run(0.6);
  EXPECT_FALSE(IsOpen(Popup) || IsOpen("GameQuitPopup"));
  Pass().ProcessGainedPoints(300);
  ASSERT_TRUE(Season()->AreAllStepsCompleted());
  OpenPopup();
  ASSERT_TRUE(WaitForFreeInput());
  EXPECT_EQ(TextOf(Popup, "points/plate/bar/label"), "10/10");

  // Five lives, so that the 8 after the purchase can come from the premium alone.
  PlayerHealthSaveData::SetPlayerHealth(5);
  Tap("activation/button");
  Buy("JourneyPassEventPremiumActivatePopup/popup/content/buy");
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 8);
  Tap("JourneyPassEventPremiumRewardsPopup/claim");
  ASSERT_TRUE(WaitFor(Popup) && WaitForFreeInput());
  // 31 free and 30 premium rewards: the premium reward of the first step comes with the purchase
  // and is not left to claim.
  EXPECT_EQ(Season()->GetUnClaimedRewardCount(), 31 + 30);
  Pass().ProcessGainedPoints(25);
  EXPECT_EQ(Season()->GetClaimableBonusBankStepCount(), 2);
  Tap("claim all/button");
  EXPECT_EQ(Season()->GetUnClaimedRewardCount(), 0);
  EXPECT_FALSE(Part(Popup, "claim all").IsActive());
  World->Run(8);
  Tap("JourneyPassEventPopup/close");

  // Everything was claimed above, so these points leave one bank step open when the season ends.
  // It is worth the 250 gold that the old season pays below.
  Pass().ProcessGainedPoints(10);
  const std::string old = Season()->eventId;
  Do("debug server end season_pass");
  Signals::Get<RequestJourneyPassEventSendQuery>().Dispatch();
  World->Run(1);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 5) << "the premium has ended with its season";
  const int gold = Gold();
  Tap("JourneyPassEventButton");
  Tap("JourneyPassEventCollectPreviousRewardsPopup/confirm");
  CollectRewards();
  EXPECT_EQ(Gold(), gold + 250);
  ASSERT_TRUE(World->RunUntil([] { return Season().has_value(); }, 5));
  EXPECT_NE(Season()->eventId, old);
}

TEST_F(SeasonPassScreensTest, TheFirstVisitLeadsToTheFirstRewardAndGivesTheInputBack) {
  BeginWithSeason(true);
  World->Run(1);
  // A second start from the save: the tutorial has to come up again, since its first step was not
  // finished.
  Kill();
  _server.emplace(*World);
  Start();
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("TutorialPopup"); }, 20));
  OpenPopup();
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("TutorialPopup"); }, 20));
  World->Run(0.5);
  // Do throws when a tap cannot reach its target, which is how the test sees that the tutorial
  // covers the rest of the popup.
  EXPECT_ANY_THROW(Do("tap JourneyPassEventPopup/close")) << "only the first reward takes touches";
  const int gold = Gold();
  Tap("free/claim");
  EXPECT_GT(Gold(), gold);
  World->Run(2);
  EXPECT_TRUE(IsOpen("TutorialPopup")) << "explains the bar";
  World->Run(5);
  EXPECT_FALSE(IsOpen("TutorialPopup"));
  EXPECT_TRUE(WaitForFreeInput());
  Tap("JourneyPassEventPopup/close");
  EXPECT_FALSE(IsOpen(Popup));
}

TEST_F(SeasonPassScreensTest, RowsCanBeClaimedWhenTheScrollHasReachedThemAndATallerWindowShowsMore) {
  Engine::Screen::Current().SetWindow({1080, 1920});
  BeginWithSeason(false);
  Engine::Screen::Current().SetWindow({1080, 1920});
  JourneyPassEventManager::Join();
  const auto open = [this] {
    OpenPopup();
    World->Run(0.1);
    return Part(Popup, "").GetAllInChildren<JourneyPassEventRewardUIItem>();
  };
  // The popup is seen once without progress, so that the next opening has to scroll over the steps
  // that the 100 points complete.
  open();
  ASSERT_TRUE(WaitForFreeInput());
  Tap("JourneyPassEventPopup/close");
  Pass().ProcessGainedPoints(100);
  const auto rows = open();
  int ahead = 0;
  // Samples the rows every 0.1 s while the opening runs. A row that is fully visible and still
  // shows the image for the next stage has not been reached by the scroll, and its claim button
  // must be hidden.
  for (; UIFrameHelper::UIFrame->IsBlocked(); World->Run(0.1))
    for (const JourneyPassEventRewardUIItem* row : rows) {
      if (row->canvasGroup->alpha < 1 || !row->stageProgressNextImageGo->IsActive()) continue;
      ++ahead;
      EXPECT_FALSE(row->freeRewardsClaimButton->GetObject().IsActive());
    }
  // Counts rows per sample and not different rows; without it the loop could pass by never finding
  // a row to check.
  EXPECT_GT(ahead, 100);
  const auto countShown = [&rows] {
    return std::ranges::count_if(rows, [](const auto* row) { return row->canvasGroup->alpha == 1; });
  };
  const auto shown = countShown();
  Engine::Screen::Current().SetWindow({1080, 4000});
  World->Run(0.1);
  EXPECT_GT(countShown(), shown);
}

TEST_F(SeasonPassScreensTest, AnErrorDuringTheOpeningDoesNotLockThePlayerIn) {
  BeginWithSeason(true);
  World->Run(1);
  // The first visit, a usual one and that after the purchase of the premium.
  for (const bool isPremiumNew : {false, false, true}) {
    // Tutorials run until the first one has been shown, so the first round opens with the tutorial
    // and the other two without.
    TutorialManager::AreTutorialsDisabled = JourneyPassEventSaveData::IsTutorialShown;
    Season()->hasPremiumJourneyPass = isPremiumNew;
    for (JourneyPassEventStepData& step : Season()->journeyPassEventStepDatas)
      step.freeRewards = {{EventRewardType::None, 1}};  // which has no icon
    Signals::Get<RequestShowJourneyPassEventPopup>().Dispatch(
        std::make_shared<JourneyPassEventPopupWindowProperties>());
    EXPECT_TRUE(WaitForFreeInput());
    EXPECT_FALSE(TakeErrors().empty());
    Do("key back");
    EXPECT_TRUE(World->RunUntil([] { return !IsOpen(Popup); }, 5));
  }
}

TEST_F(SeasonPassScreensTest, ClosingTheOpeningAtAnyMomentGivesTheInputBack) {
  BeginWithSeason(false);
  JourneyPassEventManager::Join();
  // The times fall at the start of the opening, within it and towards its end. Each round adds 9
  // points, so that there is progress to play.
  for (const float seconds : {0.0f, 0.4f, 1.0f, 2.5f, 4.0f}) {
    Pass().ProcessGainedPoints(9);
    OpenPopup();
    World->Run(seconds);
    // Closes the window from code, because the input is still blocked at most of these moments and
    // a tap would not arrive.
    UIFrameHelper::UIFrame->CloseWindow(Popup);
    World->Run(1);
    EXPECT_FALSE(UIFrameHelper::UIFrame->IsBlocked()) << "closed after " << seconds;
  }
}

}  // namespace
