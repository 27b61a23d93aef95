/*
 * Runs the whole game on a stepped clock and checks how counted items become event progress,
 * rewards and the text on the menu bar. Launch puts the game at a level, Win feeds items into
 * PlayerEventProgression::VirtualProgress and ends the level, ReturnToMenu waits for the reward
 * animations, and CollectRewards taps through them; the helpers rely on that order. Step,
 * progress, gold and settings are static values that tests write directly, so Refresh has to
 * follow before the bar is read. The later tests break this path on purpose, with a kill, an event
 * that ends midway or a player who leaves.
 */
#include "app/debug/autoplay/AutoPlayer.h"
#include "board/effects/flights/ProgressiveEventInGameAnimController.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/objects/Objects.h"
#include "engine/storage/Files.h"
#include "events/progressive/PlayerEventProgression.h"
#include "events/progressive/PlayerEventSaveData.h"
#include "events/progressive/ProgressiveEventBar.h"
#include "events/progressive/ProgressiveEventManager.h"
#include "events/progressive/ProgressiveEventRemoteSettings.h"
#include "events/progressive/popup/ProgressiveEventPopupMissionItem.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "meta/rewards/DoubleRewardsSaveData.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/RewardGrants.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveStores.h"
#include "support/DataImage.h"
#include "support/RecordedAnalytics.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/hud/CurrencyHudWidget.h"
#include "ui/menu/floating/MainMenuFloatingButtonRemoteSettings.h"
#include "ui/menu/home/MainMenuPanel.h"
#include "ui/widgets/scroll/OptimizedScrollRect.h"

namespace {

// The whole game at 10:00 on the first of the four days of the Compass Hunt. The event unlocks at level 5, where no
// other event runs yet.
class ProgressiveEventTest : public WholeGameTest {
 protected:
  using Saved = PlayerEventSaveData;
  static constexpr const char* Popup = "ProgressiveEvent_PopUp";
  static constexpr DateTime FirstMorning =
      std::chrono::sys_days(std::chrono::year(2023) / 9 / 25) + std::chrono::hours(10);

  // The clock is set before Begin so that the game already starts on the first morning. The
  // settings are assigned after Begin, and Refresh then makes the manager configure its events
  // from them. The default weights name G and B but no R; the test of linked pieces passes R:10
  // instead, where each linked piece counts. Fatal assertions leave only this method, so callers
  // wrap it in ASSERT_NO_FATAL_FAILURE.
  void Launch(int level, const std::string& pieceWeights = "G:10,B:10") {
    Time::UseSteppedClock(FirstMorning);
    ASSERT_TRUE(Begin());
    ProgressiveEventRemoteSettings::ProgressiveEventStartLevel = 5;
    RemoteConfigs::MoveBasicPieceProgressionReward = 0;
    LevelManager::Instance()->isDebugMode = true;
    LevelManager::Instance()->testLevel = R"({"i": "T1", "d": "N", "s": "5,5", "mo": 2, "mi": "900_B",
        "me": "25/X", "cR": "1,1,1,1,1", "dW": ")" +
                                          pieceWeights + R"("})";
    GlobalSaveData::_level = level;
    LevelManager::Instance()->CreateLevel();
    // Records from here on, so what the start itself reports is not in it. Tests that kill the
    // game reset the recorder first, and the next Launch makes a new one.
    Analytics.emplace();
    Refresh();
    ASSERT_TRUE(WaitFor("MenuPanel"));
  }
  // Takes in values that the test has changed.
  static void Refresh() {
    ProgressiveEventManager::ConfigureEvents();
    Signals::Get<UserDataUpdatedByBackend>().Dispatch();
  }
  // Refresh comes last, because the setters alone would leave the bar with the values of the
  // previous position.
  static void StandAt(int step, int progress) {
    Saved::SetStep(step);
    Saved::SetProgress(progress);
    Refresh();
  }

  // Adds the items to the running level as if they had been linked. StartLevel has to come first,
  // since VirtualProgress belongs to the level that is played and is only turned into saved
  // progress when that level is won.
  void Win(int items) {
    ASSERT_TRUE(StartLevel());
    PlayerEventProgression::VirtualProgress += items;
    Do("debug win");
    ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  }
  // Returns while the rewards are still being shown, so that a test can look at the bar or
  // interfere before CollectRewards.
  void ReturnToMenu() {
    Do("tap GameSuccessPanel/continue");
    ASSERT_TRUE(World->RunUntil(&MenuRewardsManager::IsShowingAnyRewards, 20));
  }
  // Taps twice whenever there is something to collect, and returns how often there was.
  int CollectRewards() {
    int collected = 0;
    // The limit of 60 rounds keeps a reward that never closes from hanging the test; the
    // expectation after the loop then reports it. Each round gives the animations a second, and
    // rounds with nothing to collect are not counted.
    for (int second = 0; second < 60 && MenuRewardsManager::IsShowingAnyRewards(); ++second) {
      World->Run(1);
      if (!CollectPanel() && !IsOpen("BaseRewardEarnPopup")) continue;
      World->Run(3);
      // Chosen after the three seconds of waiting, as the panel and the popup are closed in
      // different ways. The second tap goes to a bare screen position and is left out while the
      // popup is still open.
      const char* tap = CollectPanel() ? "key back" : "tap BaseRewardEarnPopup/collect";
      Do(tap);
      if (!IsOpen("BaseRewardEarnPopup")) Do("tap 540 1400");
      ++collected;
    }
    EXPECT_FALSE(MenuRewardsManager::IsShowingAnyRewards());
    World->Run(0.5);
    return collected;
  }
  // The panel may be missing from the hierarchy altogether, which counts as not shown.
  static bool CollectPanel() {
    const Object* panel = MenuRewardsManager::Instance()->GetObject().Find("huntRewards/reward/panel");
    return panel && panel->IsActive();
  }

  static ProgressiveEventBar& Bar() { return *MainMenuPanel::GetProgressiveEventBar(); }
  // Paths are relative to the frame of the popup, which has to be on the screen already.
  static Object& InPopup(const std::string& path) {
    return *Ref<Object>(UIFrameHelper::UIFrame->FindScreen(Popup)->GetObject().Find("popup/frame/" + path));
  }
  static std::string PopupText(const std::string& path) { return InPopup(path).Get<Engine::Label>()->text; }
  // Searches by item index, because the position in Rows() says nothing about the step. It throws
  // where no row matches, which GoogleTest reports as a failure of the test that asked.
  static ProgressiveEventPopupMissionItem& Row(int step) {
    for (const auto& row : InPopup("content/steps/well/list").Get<OptimizedScrollRect>()->Rows())
      if (row->ItemIndex() == step) return static_cast<ProgressiveEventPopupMissionItem&>(*row);
    throw std::runtime_error("The step is not in view");
  }
  void Tap(const std::string& what) {
    Do("tap " + what);
    World->Run(1);
  }

  std::optional<RecordedAnalytics> Analytics;
};

TEST_F(ProgressiveEventTest, FromJoiningToClaiming) {
  ASSERT_NO_FATAL_FAILURE(Launch(4));
  EXPECT_FALSE(Bar().IsEnabled());
  // Each row gives the position before the level, the items won, and then the expected position,
  // bar text, number of collections and pay. The first targets are 50, 100, 200 and 800. So 400
  // items from the start use up 50 + 100 + 200 and leave 50 on step 3, shown as 50/800. Doubling
  // applies to the new items only: 20 + 2 * 40 fills the 100 of step 1 exactly and leaves 0 on
  // step 2. Past the end, 39'000 + 1500 stays at 40'000.
  const struct {
    const char* what;
    int fromStep, fromProgress, items;
    bool isDoubled;
    int step, progress;
    const char* bar;
    int collects, gold, bombs;
  } levels[] = {
      {"the win that unlocks it", 0, 0, 0, false, 0, 0, "0/50", 0, 0, 0},
      {"part of a step", 0, 0, 40, false, 0, 40, "40/50", 0, 0, 0},
      {"one step", 0, 40, 30, false, 1, 20, "20/100", 1, 0, 1},
      {"nothing counted", 1, 20, 0, false, 1, 20, "20/100", 0, 0, 0},
      {"exactly one step, doubled", 1, 20, 40, true, 2, 0, "0/200", 1, 100, 0},
      {"three steps", 0, 0, 400, false, 3, 50, "50/800", 1, 100, 1},
      {"a step that turns the boost on", 3, 790, 20, false, 4, 10, "10/200", 1, 0, 0},
      {"the last two steps", 23, 0, 60'000, false, 25, 0, "All done!", 1, 10'000, 0},
      {"beyond the last step", 24, 39'000, 1500, false, 25, 40'000, "All done!", 1, 10'000, 0},
      {"after the end", 25, 40'000, 70, false, 25, 40'000, "All done!", 0, 0, 0},
  };
  for (const auto& level : levels) {
    SCOPED_TRACE(level.what);
    // A row that continues where the last one ended keeps the state the game itself has reached.
    // Only a jump to another position is written into the save.
    if (Saved::CurrentMissionStep() != level.fromStep || Saved::ProgressAmount() != level.fromProgress)
      StandAt(level.fromStep, level.fromProgress);
    DoubleRewardsSaveData::SetDoubleRewardsTimer(Time::Utc() + std::chrono::hours(level.isDoubled ? 1 : -1));
    const int gold = GlobalSaveData::PlayerGold(), bombs = GlobalSaveData::BombBooster.boosterCount;
    const std::string before = Bar().progressText->text;
    Analytics->Clear();
    // Used twice: right after the win, when the rewards must already be granted, and after the
    // animations, which must add nothing more. The coins of the level itself are subtracted, so
    // only the pay of the steps is compared.
    const auto expectPaidOnce = [&] {
      EXPECT_EQ(GlobalSaveData::PlayerGold() - gold - LevelManager::LastWonLevelGoldGain(), level.gold);
      EXPECT_EQ(GlobalSaveData::BombBooster.boosterCount - bombs, level.bombs);
    };

    ASSERT_NO_FATAL_FAILURE(Win(level.items));
    EXPECT_EQ(Saved::CurrentMissionStep(), level.step);
    EXPECT_EQ(Saved::ProgressAmount(), level.progress);
    expectPaidOnce();
    ASSERT_NO_FATAL_FAILURE(ReturnToMenu());
    // The text is empty as long as the event is locked, so the first row has nothing to compare.
    if (!before.empty()) EXPECT_EQ(Bar().progressText->text, before) << "the bar waits for the flight";
    std::string filledTo;
    // Catches the text at the moment the filling ends, which could differ from the text after
    // everything has settled. The listener is removed below because it writes to a local string of
    // this round.
    const auto watching = Bar().OnFinishedFillAnim.Add(this, [&filledTo] { filledTo = Bar().progressText->text; });
    EXPECT_EQ(CollectRewards(), level.collects);
    Bar().OnFinishedFillAnim.Remove(watching);

    expectPaidOnce();
    if (level.items > 0 && level.step < 25) EXPECT_EQ(filledTo, level.bar);
    EXPECT_EQ(Bar().progressText->text, level.bar);
    EXPECT_TRUE(Bar().IsEnabled());
    EXPECT_EQ(Bar().rewardCheckmark->IsEnabled(), level.step == 25);
    EXPECT_EQ(Bar().rewardWidget->IsEnabled(), level.step < 25);
    // One event is expected for each step passed, even if several are passed in one level: three
    // for the row that goes from step 0 to step 3.
    EXPECT_EQ(std::ssize(Analytics->Named("event")), level.step - level.fromStep);
    EXPECT_TRUE(Analytics->EconomyAddsUp());
  }
  // The refreshes and jumps above must not count as joining again.
  EXPECT_EQ(Saved::GetEventIdJoinCount(201), 1);

  // The next event starts while the finished one is on the screen.
  Do("away " + Engine::ToText(4 * 24 * 3600));
  // It is now a little after 10:00 on 29 September. Event 203 runs from that midnight to 2
  // October, so about 2 days and 14 hours are left, and a day later 1 day and 14 hours.
  World->Run(1.1);
  EXPECT_EQ(Saved::EventID(), 203);
  EXPECT_EQ(Bar().progressText->text, "0/5");
  EXPECT_TRUE(Bar().targetImage->IsEnabled());
  EXPECT_THAT(Bar().timeText->text, testing::StartsWith("2d"));
  Do("away " + Engine::ToText(24 * 3600));
  World->Run(1.1);
  EXPECT_THAT(Bar().timeText->text, testing::StartsWith("1d"));
}

TEST_F(ProgressiveEventTest, TheGoldOfAStepIsCountedAfterThatOfTheLevel) {
  ASSERT_NO_FATAL_FAILURE(Launch(6));
  // Rockets and bombs that go off after the win would otherwise add gold of their own and blur the
  // sums below.
  RemoteConfigs::RocketGoldGainPerHit = RemoteConfigs::BombGoldGainPerHit = 0;
  // A reference to the text of the label, so each comparison reads what the HUD shows at that
  // moment.
  const std::string& shown = Engine::Objects::Current().Root().GetInChildren<CurrencyHudWidget>()->goldAmount->text;
  for (const auto& [atTheWin, afterTheWin] : {std::pair(10, 0), {0, 0}, {10, 15}, {0, 15}}) {
    SCOPED_TRACE(Format("{} + {}", atTheWin, afterTheWin));
    RemoteConfigs::NormalDifficultyCoinReward = atTheWin;
    // Step 1 needs 100 items and pays 100 gold, so the 100 items below finish exactly this step in
    // every round.
    StandAt(1, 0);
    const int gold = GlobalSaveData::PlayerGold();
    ASSERT_TRUE(StartLevel());
    PlayerEventProgression::VirtualProgress += 100;
    Do("debug win");
    // Win() would run on to the success panel, but the bonus coins have to arrive between the win
    // and that panel. This state marks that stretch.
    const auto isFiring = [] {
      return BoardManager::Instance()->BoardState == BoardState::MissionCompletedPieceConversion;
    };
    ASSERT_TRUE(World->RunUntil(isFiring, 20));
    for (int i = 0; i < afterTheWin; ++i) Signals::Get<BonusLevelCoinCollected>().Dispatch({}, true);
    ASSERT_TRUE(WaitFor("GameSuccessPanel"));
    ASSERT_NO_FATAL_FAILURE(ReturnToMenu());
    ASSERT_TRUE(World->RunUntil(&CollectPanel, 20));
    // The HUD may include the coins of the level but not yet the gold of the step. With 10 + 15 it
    // shows 25 more than before the level while the panel is open, and 125 more after collecting.
    EXPECT_EQ(shown, Engine::ToText(gold + atTheWin + afterTheWin));
    EXPECT_EQ(CollectRewards(), 1);
    EXPECT_EQ(shown, Engine::ToText(gold + atTheWin + afterTheWin + 100));
  }
}

TEST_F(ProgressiveEventTest, LinkedPiecesShowABadgeAndAreLostWithTheLevel) {
  ASSERT_NO_FATAL_FAILURE(Launch(5, "R:10"));
  BoosterData& rocket = GlobalSaveData::RocketBooster;
  rocket.isUnlocked = rocket.isSelected = true;
  ASSERT_TRUE(StartLevel());
  // The selected rocket booster gives one item at the start. It counts towards the progress but is
  // also noted as given.
  EXPECT_EQ(std::pair(PlayerEventProgression::VirtualProgress, PlayerEventProgression::GivenProgress), std::pair(1, 1));
  std::vector<Vec2Int> link = AutoPlayer::FindLongestLink();
  // Cut to three pieces so that the progress must rise from 1 to exactly 4. The badge then shows
  // the +3 of the link without the item that was given.
  link.resize(3);
  AutoPlayer(*World).Draw(link);
  ASSERT_TRUE(World->RunUntil([] { return PlayerEventProgression::VirtualProgress == 4; }, 3));
  EXPECT_EQ(PlayerEventProgression::GivenProgress, 1);
  const auto* badge = Engine::Objects::Current().Root().GetInChildren<ProgressiveEventInGameAnimController>(false);
  ASSERT_TRUE(badge);
  EXPECT_EQ(badge->text->text, "+3");

  Signals::Get<LevelFinished>().Dispatch(false);
  EXPECT_EQ(PlayerEventProgression::VirtualProgress, 0);
  EXPECT_EQ(Saved::ProgressAmount(), 0);
}

TEST_F(ProgressiveEventTest, AKillAfterTheWinKeepsProgressAndReward) {
  ASSERT_NO_FATAL_FAILURE(Launch(5));
  // Each of the two moves adds 5 items, so the level brings 150 + 2 * 5 = 160. Steps 0 and 1 take
  // 50 + 100, and 10 of 200 remain, as the bar has to show after the restart.
  RemoteConfigs::MoveBasicPieceProgressionReward = 5;  // two moves are left
  ASSERT_NO_FATAL_FAILURE(Win(150));
  const int gold = GlobalSaveData::PlayerGold();
  Analytics.reset();
  Kill();
  // These are static and would outlive the kill within the test process. Once they are cleared,
  // the values after the next launch can only have come from storage.
  Saved::_progressAmount = Saved::_currentMissionStep = GlobalSaveData::_playerGold = 0;
  Saved::Runs.clear();
  ASSERT_NO_FATAL_FAILURE(Launch(6));
  EXPECT_EQ(Bar().progressText->text, "10/200");
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold);
}

TEST_F(ProgressiveEventTest, TheSavesOfAnEarlierBuildKeepTheirStep) {
  ASSERT_NO_FATAL_FAILURE(Launch(5));
  // Leaves just the two plain fields filled, without any entry in Runs. The step and progress have
  // to be taken over from them, and the next win has to count on top: 30 + 20 = 50.
  Saved::Runs.clear();
  Saved::_currentMissionStep = 2;
  Saved::_progressAmount = 30;
  Refresh();
  EXPECT_EQ(Bar().progressText->text, "30/200");
  ASSERT_NO_FATAL_FAILURE(Win(20));
  EXPECT_EQ(Saved::CurrentMissionStep(), 2);
  EXPECT_EQ(Saved::ProgressAmount(), 50);
}

TEST_F(ProgressiveEventTest, ACrashRightAfterTheWinSavesTheRewardsOnlyWithTheProgress) {
  ASSERT_NO_FATAL_FAILURE(Launch(5));
  const std::filesystem::path crashed = Engine::DataRoot().string() + "-crashed";
  // Takes a copy of the data as soon as the saves requested up to the end of the level have been
  // written. Without the wait, the copy could miss saves that are still under way.
  Signals::Get<LevelFinished>().AddListener(this, [&] {
    World->Get<SaveStores>().WaitForSaves();
    CopyData(Engine::DataRoot(), crashed);
  });
  ASSERT_NO_FATAL_FAILURE(Win(150));  // two steps
  const int gold = GlobalSaveData::PlayerGold(), step = Saved::CurrentMissionStep();
  Analytics.reset();
  // The game has to be gone before its data are replaced, or it could write over the copy.
  // Whatever it saved after the snapshot is meant to be lost.
  Kill();
  CopyData(crashed, Engine::DataRoot());
  std::filesystem::remove_all(crashed);
  ASSERT_NO_FATAL_FAILURE(Launch(6));
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold);
  EXPECT_EQ(Saved::CurrentMissionStep(), step);
}

TEST_F(ProgressiveEventTest, AnEventThatEndsDuringTheRewardsIsPaidFirst) {
  ASSERT_NO_FATAL_FAILURE(Launch(5));
  ASSERT_NO_FATAL_FAILURE(Win(60));
  // The event ends between the win and the menu. The finished step still has to be shown as 50/50
  // and paid before the bar turns to the next event.
  Do("away " + Engine::ToText(4 * 24 * 3600));
  ASSERT_NO_FATAL_FAILURE(ReturnToMenu());
  ASSERT_TRUE(World->RunUntil(&CollectPanel, 20));
  EXPECT_EQ(Bar().progressText->text, "50/50");
  EXPECT_EQ(Bar().timeText->text, "00:00");
  Analytics->Clear();
  EXPECT_EQ(CollectRewards(), 1);
  // The 10 items beyond the finished step belong to the old event and must not appear in the new
  // one.
  EXPECT_EQ(Bar().progressText->text, "0/5");
  EXPECT_THAT(Analytics->Named("event"),
              testing::ElementsAre(HasMembers(R"({"event_id": 201, "mission_status": "finished"})")));
}

// No level's rewards are played then, whose end would start the next event.
TEST_F(ProgressiveEventTest, AnEventThatEndsBehindAnotherRewardMakesRoomForTheNext) {
  ASSERT_NO_FATAL_FAILURE(Launch(5));
  // From 10:00 on the first day to the end of the fourth are 4 days less 10 hours; one more minute
  // is taken off. The 70 seconds below then cross the end while the gift is open.
  Do("away " + Engine::ToText(4 * 24 * 3600 - 10 * 3600 - 60));
  const MenuRewardsDatas gift = Game::Common::Utils::GetMenuRewardsDatas({{EventRewardType::Gold, 50}}, false);
  Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(
      {std::make_shared<PopupRewardEarnData>(MenuRewardsType::PopupRewardEarn, 1, gift, PopupShowProperties())}, {});
  World->Run(70);
  ASSERT_TRUE(IsOpen("BaseRewardEarnPopup"));
  EXPECT_EQ(Bar().timeText->text, "00:00");
  EXPECT_EQ(CollectRewards(), 1);
  World->Run(1.1);
  EXPECT_EQ(Bar().progressText->text, "0/5");
  EXPECT_THAT(Bar().timeText->text, testing::StartsWith("2d"));
  ASSERT_NO_FATAL_FAILURE(Win(1));
  EXPECT_EQ(Saved::EventID(), 203);
  // One item comes from Win and two from the moves, though Launch has set the reward per move for
  // basic pieces to 0.
  EXPECT_EQ(Saved::ProgressAmount(), 3) << "two moves were left";
}

TEST_F(ProgressiveEventTest, LeavingDuringTheAnimationsLeavesTheBarAtTheSavedProgress) {
  ASSERT_NO_FATAL_FAILURE(Launch(5));
  ASSERT_NO_FATAL_FAILURE(Win(45));
  ASSERT_NO_FATAL_FAILURE(ReturnToMenu());
  // Stops in the middle of the filling, so that leaving the tab has to end the animation and put
  // the final text in place.
  ASSERT_TRUE(World->RunUntil([] { return Bar().fillBar->FillAmount() > 0; }, 20));
  Do("tap tab4");
  EXPECT_TRUE(World->RunUntil([] { return !MenuRewardsManager::IsShowingAnyRewards(); }, 5));
  EXPECT_EQ(Bar().progressText->text, "45/50");
  Tap("tab2");

  ASSERT_NO_FATAL_FAILURE(Win(10));
  ASSERT_NO_FATAL_FAILURE(ReturnToMenu());
  ASSERT_TRUE(World->RunUntil(&CollectPanel, 20));
  // Cuts off the collecting of a finished step. 45 + 10 has passed the target of 50, so the bar
  // has to jump to 5 of the next 100 by itself.
  Signals::Get<RequestMenuRewardsInterrupt>().Dispatch();
  World->Run(1);
  EXPECT_FALSE(CollectPanel());
  EXPECT_EQ(Bar().progressText->text, "5/100");
  EXPECT_TRUE(Bar().rewardWidget->IsEnabled());
}

TEST_F(ProgressiveEventTest, ThePopupExplainsItselfOnceAndFollowsTheEvent) {
  ASSERT_NO_FATAL_FAILURE(Launch(5));
  TutorialSaveData::_isProgressiveRewardsTutorialShown = false;
  StandAt(2, 30);
  Tap("MenuPanel/hunt");
  EXPECT_TRUE(InPopup("content/about/map/compass").IsActive());
  EXPECT_THAT(PopupText("content/about/text"), testing::StartsWith("Collect 200 red hearts to win the reward!\n"));
  EXPECT_EQ(PopupText("content/track/bar/label"), "30/200");
  Tap("ProgressiveEvent_PopUp/close");
  ASSERT_TRUE(InPopup("content/steps").IsActive()) << "the first explanation leads to the steps";
  Tap("ProgressiveEvent_PopUp/close");
  ASSERT_FALSE(IsOpen(Popup));
  Tap("MenuPanel/hunt");
  ASSERT_TRUE(InPopup("content/steps").IsActive());
  Tap("ProgressiveEvent_PopUp/info");
  Tap("ProgressiveEvent_PopUp/close");
  ASSERT_TRUE(InPopup("content/steps").IsActive());

  Row(1).rewardButton->Click();
  EXPECT_FALSE(InPopup("tip").IsActive()) << "a collected step has no tooltip";
  // Step 4 lies ahead of the player, who stands at step 2, so its button explains what is still
  // needed.
  Row(4).rewardButton->Click();
  EXPECT_EQ(PopupText("tip/label"), "Collect enough red hearts once you reach this step.");
  // With a tip open, the first click elsewhere only closes it; the second opens the tip of the
  // row.
  Row(3).rewardButton->Click();
  EXPECT_FALSE(InPopup("tip").IsActive() || InPopup("doubleTip").IsActive());
  Row(3).rewardButton->Click();
  EXPECT_TRUE(InPopup("doubleTip/rewards/CompassHunt").IsActive());
  Tap("ProgressiveEvent_PopUp/close");
  EXPECT_FALSE(IsOpen(Popup));

  Do("away " + Engine::ToText(4 * 24 * 3600));
  Tap("MenuPanel/hunt");
  World->Run(1);
  EXPECT_EQ(PopupText("ribbon/title"), "Rocket Hunt");
  EXPECT_EQ(Row(0).ToolTipText(), "Make enough rockets to win the reward!");
  Row(3).rewardButton->Click();
  EXPECT_TRUE(InPopup("doubleTip/rewards/RocketHunt").IsActive());
  EXPECT_FALSE(InPopup("doubleTip/rewards/CompassHunt").IsActive());
  Tap("ProgressiveEvent_PopUp/info");
  Tap("ProgressiveEvent_PopUp/play");
  EXPECT_TRUE(IsOpen("LevelStartPopup_WinStreak_Variant_New"));
  // The order follows the taps above. Closing the explanation reports an exit just as closing the
  // popup does, so the first visit has two of them.
  EXPECT_THAT(Analytics->Clicks(),
              testing::ElementsAre("main_menu/progressive_bar", "progressive_event_popup/exit_button",
                                   "progressive_event_popup/exit_button", "main_menu/progressive_bar",
                                   "progressive_event_info_popup/information", "progressive_event_popup/exit_button",
                                   "progressive_event_popup/exit_button", "main_menu/progressive_bar",
                                   "progressive_event_info_popup/information", "progressive_event_popup/play"));
}

TEST_F(ProgressiveEventTest, TheTeaserNamesTheUnlockLevel) {
  ASSERT_NO_FATAL_FAILURE(Launch(3));
  TutorialSaveData::_isProgressiveRewardsTutorialShown = false;
  MainMenuFloatingButtonRemoteSettings::FloatingForeshadowingActive = true;
  MainMenuFloatingButtonRemoteSettings::FloatingForeshadowingActiveLevel = 1;
  Refresh();
  EXPECT_EQ(Bar().foreshadowText->text, "The hunt begins at level 5");
  Tap("MenuPanel/hunt");
  EXPECT_EQ(PopupText("content/locked/label"), "Level 5");
  EXPECT_FALSE(InPopup("content/play").IsActive());
  Tap("ProgressiveEvent_PopUp/close");
  EXPECT_FALSE(IsOpen(Popup));
  // Seeing the teaser must not use up the first explanation, and the player must not have joined
  // an event yet.
  EXPECT_FALSE(TutorialSaveData::_isProgressiveRewardsTutorialShown);
  EXPECT_EQ(Saved::EventID(), 0);
}

}  // namespace
