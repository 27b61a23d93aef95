/*
 * Plays a climb of seven levels won in a row, whose prize is shared by the climbers who are left.
 * The tests join through the popups or directly through the manager, win, lose or leave levels,
 * and move the clock or restart. They then compare SevenStreakSave with what the popup, its ladder
 * and the menu button show. Survival is fixed at 70 % so that crowd sizes can be calculated.
 * Periods change at 08:00 UTC by default, and several tests begin a minute before that.
 */
#include "board/connect_items/ConnectItemsGameModeRemoteSettings.h"
#include "board/connect_items/ConnectItemsGameModeSaveData.h"
#include "board/effects/camera/CameraManager.h"
#include "board/level/LevelManager.h"
#include "engine/base/Random.h"
#include "engine/device/Application.h"
#include "engine/device/DeviceState.h"
#include "engine/draw/Screen.h"
#include "engine/objects/Objects.h"
#include "engine/text/Label.h"
#include "events/seven_streak/SevenStreakAvatarCounts.h"
#include "events/seven_streak/SevenStreakEventManager.h"
#include "events/seven_streak/SevenStreakEventRemoteConfigs.h"
#include "events/seven_streak/SevenStreakLadder.h"
#include "foundation/signals/EventSignals.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "player/GlobalSaveData.h"
#include "support/LiveEventTest.h"
#include "support/RecordedAnalytics.h"
#include "ui/framework/UIFrame.h"
#include "ui/hud/CurrencyHudWidget.h"

namespace {

using namespace std::chrono_literals;
using ClimbState = SevenStreakEventState;

// The total still includes the lost, and shown minus passing is the number of avatars that fall.
// This is the smaller of the real loss and three: 100 climbers losing 30 show 13 and pass 10. The
// exception is the row with 6 climbers and 4 lost, where the whole crowd is drawn and all 4 fall.
TEST(SevenStreakAvatarCountsTest, LargeCrowdsLoseThreeAvatarsAndSmallOnesAreExact) {
  const struct {
    int step, total, lost, shown, passing;
  } cases[] = {{0, 100, 30, 13, 10}, {2, 50, 2, 11, 9}, {3, 20, 9, 11, 8}, {3, 19, 1, 10, 9}, {4, 6, 2, 6, 4},
               {4, 15, 6, 10, 7},    {5, 10, 7, 6, 3},  {5, 20, 14, 8, 5}, {5, 7, 2, 7, 5},   {5, 7, 5, 5, 2},
               {6, 6, 4, 6, 2},      {6, 12, 1, 7, 6},  {6, 9, 5, 7, 4},   {6, 12, 4, 8, 5}};
  for (const auto& row : cases) {
    SCOPED_TRACE(&row - cases);
    using namespace SevenStreakAvatarCounts;
    EXPECT_EQ(GetTotalVisualUserCountToDisplayOnStep(row.step, row.total, row.lost), row.shown);
    EXPECT_EQ(GetTotalVisualUserCountToPassGivenStep(row.step, row.total, row.lost), row.passing);
  }
}

// Drives the climb in the whole game and reads the result from the save and from the texts and
// avatars on the screen.
class SevenStreakTest : public LiveEventTest {
 protected:
  static constexpr const char* Popup = SevenStreakEventManager::EventPopupName;
  static constexpr const char* JoinPopup = SevenStreakEventManager::JoinPopupName;

  // The other two events are moved to level 1000, out of reach, so that their popups do not get in
  // the way. Equal limits of 0.7 take the chance out of the number of survivors.
  SevenStreakTest() {
    SetRemote("RushEventUnlockLevel", "1000");
    SetRemote("ProgressiveEventStartLevel", "1000");
    SetRemote("ssBotNormalWinMin", "0.7");
    SetRemote("ssBotNormalWinMax", "0.7");
  }

  static SevenStreakEventManager& Manager() { return *SevenStreakEventManager::Instance(); }
  static ClimbState State() { return SevenStreakSave::state; }

  // Joins without the popups and marks the tutorial as shown, so that a test can begin in the
  // middle of a climb. The state is saved so that it is there after a restart.
  bool BeginJoined(DateTime utc = Day(0)) {
    if (!BeginAtLevel(70, utc)) return false;
    Manager().JoinEvent();
    SevenStreakSave::IsTutorialShown = true;
    SaveManager::SaveAll();
    return true;
  }

  // Looks among the canvases first and then in the popup layer, so one helper serves windows and
  // menu buttons alike. The last result is dereferenced without a check, so the name must exist.
  static Object& Named(const std::string& name) {
    for (Engine::Canvas* canvas : Engine::Objects::Current().Root().GetAllInChildren<Engine::Canvas>(true))
      if (canvas->GetObject().Name() == name) return canvas->GetObject();
    return *UIFrameHelper::UIFrame->popupLayer->Find(name);
  }
  static std::string TextOf(const std::string& root, const std::string& path) {
    return Named(root).Find(path)->Get<Engine::Label>()->text;
  }
  static SevenStreakLadder& Ladder() { return *Named(Popup).GetInChildren<SevenStreakLadder>(true); }
  static std::size_t AvatarsOn(int step) {
    return Ladder().Step(step).GetObject().GetAllInChildren<ProfileFrame>().size();
  }

  // Keeps just the digits of the counter's text, so that separators between them do not disturb
  // the comparison with a plain number.
  static std::string ShownGold() {
    std::string shown = Engine::Objects::Current().Root().GetInChildren<CurrencyHudWidget>()->goldAmount->text;
    std::erase_if(shown, [](char letter) { return letter < '0' || letter > '9'; });
    return shown;
  }
  // Takes the focus away and gives it back, which makes the game look at the time at a chosen
  // moment.
  void SwitchWindows() {
    for (const bool hasFocus : {false, true}) {
      Engine::Application::Current().ChangeFocus(hasFocus);
      World->Run(0.1);
    }
  }
  // A failed ASSERT leaves this helper but not the test that called it, so the test goes on after
  // a timeout. The same holds for TapToContinue.
  void RunUntilTime(DateTime utc) {
    ASSERT_TRUE(World->RunUntil([utc] { return Time::Utc() > utc; }, 200));
  }

  // The text takes taps only once it has grown to its full size.
  void TapToContinue() {
    ASSERT_TRUE(WaitFor(Popup));
    World->RunUntil([] { return Named(Popup).Find("continue")->Get<GenericButton>()->IsInteractable(); }, 10);
    Do("tap 7StreakEvent_Popup/continue/label");
  }

  // The first run gives rewards time to begin. Without it the check could pass at once, before any
  // reward has started to show.
  bool WaitForQuietMenu() {
    World->Run(2.5);
    return World->RunUntil([] { return !MenuRewardsManager::IsShowingAnyRewards(); }, 30) && WaitFor("MenuPanel");
  }
};

TEST_F(SevenStreakTest, FromJoiningToClaiming) {
  // The event opens at level 64, so one win from level 63 unlocks it and brings the invitation.
  ASSERT_TRUE(BeginAtLevel(63, Day(0)));
  EXPECT_EQ(State(), ClimbState::Locked);
  RecordedAnalytics analytics;
  ASSERT_TRUE(WinLevel());
  ASSERT_TRUE(World->RunUntil([] { return IsOpen(JoinPopup); }, 20));
  ASSERT_TRUE(WaitFor(JoinPopup));
  Do("tap 7StreakEvent_InfoPopup/join");
  ASSERT_TRUE(WaitFor(Popup));
  // The button stays hidden until the crowd is complete, so the player cannot go on at 40 of 100.
  EXPECT_FALSE(Named(Popup).Find("matching/continue")->IsActive());
  World->Run(7);
  EXPECT_EQ(TextOf(Popup, "matching/count/label"), "100/100");
  EXPECT_EQ(Named(Popup).GetAllInChildren<ProfileFrame>().size(), 25);
  Do("tap matching/continue");
  World->Run(1);
  EXPECT_THAT(TextOf("ExplanationMiniPopup", "container/text"), testing::StartsWith("100 climbers"));
  World->Run(6);
  EXPECT_FALSE(IsOpen("ExplanationMiniPopup"));
  // The same 13 avatars for 100 climbers on step 0 as in the table of counts above.
  EXPECT_EQ(AvatarsOn(0), 13);
  Do("tap top/close");
  ASSERT_TRUE(WaitForQuietMenu());
  EXPECT_FALSE(Manager().IsAutoUIActive);

  // 70 % of the others survive each step.
  const struct {
    int players;
    std::size_t avatars;
  } steps[] = {{71, 10}, {50, 10}, {36, 8}, {26, 8}, {19, 7}, {14, 5}, {11, 5}};
  for (int step = 1; step <= 7; ++step) {
    SCOPED_TRACE(step);
    ASSERT_TRUE(WinLevel());
    ASSERT_TRUE(World->RunUntil([] { return IsOpen(Popup); }, 10));
    // The popup opens on the old step and moves on by itself. After 0.7 seconds it must still show
    // the step before, with input blocked, and after 4 seconds the new one.
    World->Run(0.7);
    EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
    EXPECT_EQ(TextOf(Popup, "top/stage/label"), Format("{}/7", step - 1));
    World->Run(3.3);
    EXPECT_EQ(TextOf(Popup, "top/stage/label"), Format("{}/7", step));
    EXPECT_EQ(TextOf(Popup, "top/players/label"), Format("{}/100", steps[step - 1].players));
    EXPECT_EQ(AvatarsOn(step), steps[step - 1].avatars);
    EXPECT_EQ(AvatarsOn(step - 1), 0);
    // The seventh step leads to the result and has no text to tap, so the loop ends with the popup
    // open.
    if (step == 7) break;
    TapToContinue();
    ASSERT_TRUE(WaitForQuietMenu());
  }

  // Read after the seventh win, when the share is already in the account. The claim shows the gold
  // but must not pay it again, so the amount is the same at the end.
  const int gold = GlobalSaveData::PlayerGold();
  World->Run(2);
  EXPECT_FALSE(Named(Popup).Find("success")->IsActive());
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput()) << "closing the popup would skip the result";
  World->Run(4);
  // The prize of 10000 is divided by the 11 climbers left and rounded down: 909. The text beside
  // it counts the others, 11 - 1 = 10.
  EXPECT_EQ(TextOf(Popup, "success/share/label"), "x909");
  EXPECT_THAT(TextOf(Popup, "success/others/text"), testing::EndsWith(" 10"));
  Do("tap success/claim");
  ASSERT_TRUE(World->RunUntil([] { return !MenuRewardsManager::IsShowingAnyRewards(); }, 10));
  EXPECT_TRUE(IsOpen(Popup));
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput()) << "the gold counter above the popup could open the shop";
  ASSERT_TRUE(World->RunUntil([] { return !IsOpen(Popup); }, 10));
  ASSERT_TRUE(WaitForQuietMenu());
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold);
  EXPECT_EQ(TextOf("SevenStreakButton", "plate/explanation"), "Finished");
  EXPECT_TRUE(analytics.EconomyAddsUp());
  // Exactly one entry of 909 gold proves that neither the win nor the claim paid twice.
  EXPECT_THAT(analytics.Named("diff"),
              testing::Contains(HasMembers(R"({"item_id": "gold", "item_amount": 909})")).Times(1));
  // The numbers differ on purpose of the check: the finished event carries the 7 steps, while the
  // claimed one carries 11, the same as the climbers left.
  EXPECT_THAT(analytics.Named("event"),
              testing::IsSupersetOf({HasMembers(R"({"event_type": "seven_streak_event", "mission_status": "start"})"),
                                     HasMembers(R"({"mission_status": "finished", "claimed_missions": 7})"),
                                     HasMembers(R"({"mission_status": "claimed", "claimed_missions": 11})")}));

  // A finished climb leaves the menu after a minute and comes back under its name when the next
  // period has begun.
  Do("away 60");
  World->Run(1.5);
  EXPECT_FALSE(Named("SevenStreakButton").IsActive());
  Do("away 72000");  // past 08:00
  World->Run(1.5);
  EXPECT_EQ(TextOf("SevenStreakButton", "plate/explanation"), "Seven Knots");
  EXPECT_TRUE(Named("SevenStreakButton").IsActive());
}

// The game is either ended right after the win or the popup is closed before the result. The gold
// must arrive in both cases, once, and no result may be left waiting in the popup.
TEST_F(SevenStreakTest, ThePrizeIsPaidOnceWithoutAClaim) {
  for (const bool isKilled : {true, false}) {
    SCOPED_TRACE(isKilled);
    ASSERT_TRUE(BeginJoined());
    SevenStreakSave::currentIndex = 6;
    // The player is the last climber, so the share is the full 10000.
    SevenStreakSave::remainingTotalUserCount = 1;
    const int before = GlobalSaveData::PlayerGold();
    ASSERT_TRUE(WinLevel());
    // The level pays gold of its own, which is known only after the win.
    const int expected = before + 10000 + LevelManager::LastWonLevelGoldGain();
    if (isKilled) {
      ASSERT_TRUE(RestartAt(Day(0, 13h)));
    } else {
      ASSERT_TRUE(World->RunUntil([] { return IsOpen(Popup); }, 10));
      UIFrameHelper::UIFrame->CloseWindow(Popup);
      ASSERT_TRUE(WaitForQuietMenu());
      World->Run(4);  // The counter may still be counting.
      EXPECT_FALSE(Named(Popup).Find("success")->IsSetActive());
    }
    EXPECT_EQ(State(), ClimbState::FinishedSuccess);
    EXPECT_EQ(GlobalSaveData::PlayerGold(), expected);
    EXPECT_EQ(ShownGold(), Engine::ToText(expected));
  }
}

// The others climb on without the player: of the 3 others, 3 * 0.7 = 2.1 is rounded up to 3. So
// step 5 begins with 4 avatars and step 6 ends with 3.
TEST_F(SevenStreakTest, ALostLevelEndsTheClimbUntilTheWaitIsOver) {
  SetRemote("SevenStreakEventNextEventWaitSeconds", "30");
  ASSERT_TRUE(BeginJoined());
  SevenStreakSave::currentIndex = 5;
  SevenStreakSave::remainingTotalUserCount = 4;
  ASSERT_TRUE(StartLevel());
  Game().OnLevelFailed(true);
  ASSERT_TRUE(IsOpen(Popup));
  EXPECT_EQ(AvatarsOn(5), 4);
  ASSERT_TRUE(WaitFor(Popup));
  World->Run(1);
  EXPECT_EQ(AvatarsOn(6), 3);
  // The player's own avatar has fallen and must be gone, while the others are still drawn.
  EXPECT_FALSE(Ladder().profileFrames[0]->GetObject().IsActive());
  EXPECT_EQ(TextOf(Popup, "top/explanation"), "Oh no, you slipped! Try the next climb.");
  TapToContinue();
  Do("tap GameFailPanel/close");
  ASSERT_TRUE(WaitFor("MenuPanel"));

  Do("tap SevenStreakButton");
  ASSERT_TRUE(WaitFor(JoinPopup));
  EXPECT_TRUE(Named(JoinPopup).Find("popup/content/waiting")->IsActive());
  // The wait was set to 30 seconds, and the open popup has to change from waiting to joining by
  // itself.
  ASSERT_TRUE(World->RunUntil([] { return Named(JoinPopup).Find("popup/content/available/join")->IsActive(); }, 30));
  EXPECT_EQ(State(), ClimbState::AvailableForJoining);
  Do("tap 7StreakEvent_InfoPopup/close");
  EXPECT_FALSE(Manager().CanShowAutoPopup());  // The player has joined today.

  // The old network state is kept, because the join further down needs it again. The 3 seconds
  // after each change give the game time to notice it.
  const auto network = std::exchange(Engine::DeviceState::Current().network, Engine::Reachability::None);
  World->Run(3);
  Do("tap SevenStreakButton");
  ASSERT_TRUE(WaitFor("InternetNeededPopup"));
  Do("tap InternetNeededPopup/close");
  Engine::DeviceState::Current().network = network;
  World->Run(3);
  Do("tap SevenStreakButton");
  Do("tap 7StreakEvent_InfoPopup/join");
  // A new climb begins at the bottom, whatever step the lost one had reached, and counts as the
  // second join.
  EXPECT_EQ(SevenStreakSave::currentIndex, 0);
  EXPECT_EQ(SevenStreakSave::eventJoinCount, 2);
}

TEST_F(SevenStreakTest, APeriodThatEndsDuringALevelLosesTheClimb) {
  ASSERT_TRUE(BeginJoined(Day(0, 7h + 59min)));
  ASSERT_TRUE(StartLevel());
  // The level starts a minute before 08:00, so 62 seconds carry it past the change of periods.
  World->Run(62);
  EXPECT_EQ(State(), ClimbState::AvailableForJoining);
  // The state already offers the next climb, yet the loss of the old one is still shown. Its timer
  // is hidden, as its period is over, and once shown it must not be announced again.
  Game().OnLevelFailed(true);
  ASSERT_TRUE(WaitFor(Popup));
  EXPECT_FALSE(Named(Popup).Find("top/timer")->IsActive());
  EXPECT_FALSE(Manager().WillShowUIAfterGameFailAndBeforeMenuShown());
}

// The next climb can be joined while the win is still on the screen.
TEST_F(SevenStreakTest, AWinIsShownToItsEndAlsoWhenThePeriodEnds) {
  // The change of periods is noticed before the success panel is left, early in the popup, or in
  // the middle of its animation. The result must stay claimable each time, although the saved
  // state has moved on.
  for (const double secondsUntilSwitch : {0.0, 0.5, 3.5}) {
    SCOPED_TRACE(secondsUntilSwitch);
    ASSERT_TRUE(BeginJoined(Day(0, 7h + 59min)));
    SevenStreakSave::currentIndex = 6;
    SevenStreakSave::remainingTotalUserCount = 4;
    ASSERT_TRUE(StartLevel());
    Do("debug win");
    ASSERT_TRUE(World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60));
    RunUntilTime(Day(0, 8h));
    // For the first round the game has to notice the new period before the popup opens.
    if (secondsUntilSwitch == 0) SwitchWindows();
    ASSERT_TRUE(LeaveSuccessPanel());
    ASSERT_TRUE(World->RunUntil([] { return IsOpen(Popup); }, 10));
    World->Run(secondsUntilSwitch);
    SwitchWindows();
    EXPECT_EQ(State(), ClimbState::AvailableForJoining);
    World->Run(10);
    Do("tap success/claim");
    ASSERT_TRUE(World->RunUntil([] { return !IsOpen(Popup); }, 10));
    ASSERT_TRUE(WaitForQuietMenu());
    // The counter counts up to its new value, so it is compared after it has had time to finish.
    World->Run(4);
    EXPECT_EQ(ShownGold(), Engine::ToText(GlobalSaveData::PlayerGold()));
  }
}

TEST_F(SevenStreakTest, TheNextClimbOpensWhileTheGameRuns) {
  ASSERT_TRUE(BeginJoined(Day(0, 7h + 59min)));
  // Seven completed levels without any popup, so the opening of the next climb cannot depend on a
  // result having been seen.
  for (int level = 0; level < 7; ++level) Manager().DoActionForLevelCompleted();
  EXPECT_EQ(State(), ClimbState::FinishedSuccess);
  // The 3 seconds past the hour leave room for the game's own check of the time.
  RunUntilTime(Day(0, 8h) + 3s);
  EXPECT_EQ(State(), ClimbState::AvailableForJoining);
}

// The player joined but had not seen the tutorial when the time ran out. It must stay marked as
// unseen, so that the next climb can still show it.
TEST_F(SevenStreakTest, AClimbThatEndsWhileTheClimbersGatherKeepsItsLesson) {
  ASSERT_TRUE(BeginAtLevel(70, Day(0, 7h + 59min)));
  Manager().JoinEvent();
  Manager().ShowPopup(SevenStreakEventPopupAnimationState::Matching);
  RunUntilTime(Day(0, 8h) + 3s);
  Do("tap matching/continue");
  EXPECT_EQ(TextOf(Popup, "top/explanation"), "The time is up! Try the next climb.");
  EXPECT_FALSE(SevenStreakSave::IsTutorialShown);
}

TEST_F(SevenStreakTest, OpenPopupsFollowTheEndOfAPeriod) {
  ASSERT_TRUE(BeginJoined(Day(0, 7h + 59min)));
  Do("tap SevenStreakButton");
  ASSERT_TRUE(WaitFor(Popup));
  EXPECT_TRUE(Named(Popup).Find("top/timer")->IsActive());
  RunUntilTime(Day(0, 8h) + 3s);
  EXPECT_FALSE(Named(Popup).Find("top/timer")->IsActive());
  EXPECT_EQ(TextOf(Popup, "top/explanation"), "The time is up! Try the next climb.");
  Do("tap top/close");

  // The clock jumps without a restart to a minute before the next change, this time with the
  // invitation open. Its countdown must begin anew, and a few seconds into a period of 24 hours it
  // reads 23:59.
  Time::UseSteppedClock(Day(1, 7h + 59min));
  World->Run(3);
  Do("tap SevenStreakButton");
  ASSERT_TRUE(WaitFor(JoinPopup));
  RunUntilTime(Day(1, 8h) + 3s);
  EXPECT_THAT(TextOf(JoinPopup, "popup/content/available/timer/label"), testing::StartsWith("23:59"));
}

// A period from Monday 08:00 lasts to Tuesday 08:00 UTC: the climb is kept at 31h + 59min and
// ended at 32h + 1min. The restarts use a local offset of 13h, which must change nothing. The
// unreadable day in the list is skipped, and Tuesday is not an active day.
TEST_F(SevenStreakTest, ARestartComparesUtcTimesToKeepOrEndTheStreak) {
  SetRemote("SevenStreakEventActiveDays", "1,x,3");
  SetRemote("SevenStreakEventAutoPopup", "false");
  // Leaving a level ends the climb, and the next one opens 30 minutes later: left at 12:00 and
  // restarted at 12:10, it is due at 12:30. If the clock has gone back to 11:00, the wait counts
  // from there. In the last row it would end on Tuesday at 00:10, so nothing is offered.
  const struct {
    std::chrono::minutes joined, back;
    bool leftALevel;
    ClimbState state;
    std::optional<std::chrono::minutes> next = {};
  } cases[] = {{12h, 31h + 59min, false, ClimbState::Joined},
               {12h, 2h, false, ClimbState::Joined},  // the clock was set back
               {12h, 32h + 1min, false, ClimbState::NotAvailable},
               {12h, 35 * 24h, false, ClimbState::AvailableForJoining},
               {12h, 12h + 10min, true, ClimbState::FinishedFail, 12h + 30min},
               {12h, 12h + 40min, true, ClimbState::AvailableForJoining},
               {12h, 11h, true, ClimbState::FinishedFail, 11h + 30min},
               {23h + 40min, 23h + 45min, true, ClimbState::NotAvailable}};
  for (const auto& row : cases) {
    SCOPED_TRACE(&row - cases);
    ASSERT_TRUE(BeginJoined(Day(0, row.joined)));
    if (row.leftALevel) ASSERT_TRUE(StartLevel());
    ASSERT_TRUE(RestartAt(Day(0, row.back), 13h));
    World->Run(2);
    EXPECT_EQ(State(), row.state);
    EXPECT_EQ(Named("SevenStreakButton").IsActive(), row.state != ClimbState::NotAvailable);
    // Cut to the minute, because starting the level takes some seconds. Rows without a time have
    // no wait to check.
    if (row.next)
      EXPECT_EQ(std::chrono::floor<std::chrono::minutes>(SevenStreakSave::nextEventStartDateUTCTime),
                Day(0, *row.next));
  }
}

// The climb is lost, goes on or is won at a clock 300 days ahead. After the first restart at the
// right time its dates must not hold back the next climb until that future day.
TEST_F(SevenStreakTest, AClimbOfAClockThatWasAheadDelaysNoOther) {
  SetRemote("SevenStreakEventAutoPopup", "false");
  for (const int wonLevels : {0, 1, 7}) {  // 1: the climb goes on
    SCOPED_TRACE(wonLevels);
    ASSERT_TRUE(BeginJoined(Day(300)));
    for (int i = 0; i < wonLevels; ++i) Manager().DoActionForLevelCompleted();
    if (wonLevels == 0) Manager().DoActionForLevelLost();
    SaveManager::SaveAll();
    ASSERT_TRUE(RestartAt(Day(0)));
    // 23:00 on the next day lies past the change at 08:00, so the climb that went on has ended
    // too.
    ASSERT_TRUE(RestartAt(Day(1, 23h)));
    World->Run(2);
    EXPECT_EQ(State(), ClimbState::AvailableForJoining);
  }
}

TEST_F(SevenStreakTest, PeriodsAndSurvivorsFollowTheRemoteSettings) {
  // The settings are changed while the game runs, so the manager must read them at each call.
  ASSERT_TRUE(BeginJoined());
  const struct {
    const char* startTime;
    std::chrono::seconds now;
    // A period ends at the next start time in UTC. The start belongs to the new period: 30 seconds
    // before 08:00 the end is 8h, but at 08:00 sharp it is 32h. An unreadable time counts as
    // 08:00, and the local offset of -8h has no effect.
    std::chrono::minutes end;
  } periods[] = {{"08:00", 8h - 30s, 8h}, {"08:00", 8h, 32h}, {"21:30", 12h, 21h + 30min}, {"dawn", 12h, 32h}};
  for (const auto& row : periods) {
    SevenStreakSettings::SevenStreakEventStartTime = row.startTime;
    Time::UseSteppedClock(Day(0, 0h) + row.now, -8h);
    EXPECT_EQ(Manager().GetEndDateTimeForCurrentJointEvent(), Day(0, row.end)) << row.startTime;
  }

  using enum LevelDifficulty;
  // Each round joins anew and replays the same random number, so the difficulty alone makes the
  // difference, from 41 to 89 climbers left out of 100.
  for (const auto& [difficulty, players] : {std::pair{N, 71}, {M, 71}, {H, 56}, {VH, 41}, {B, 89}}) {
    Manager().JoinEvent();
    LevelManager::SetLastWonLevelDifficulty(difficulty);
    Engine::Random().Replay({0});
    Manager().DoActionForLevelCompleted();
    EXPECT_EQ(SevenStreakSave::remainingTotalUserCount, players);
  }

  // With Monday and Friday active, a climb won on Monday is followed by the one on day 4, a
  // Friday, at 08:00.
  SevenStreakSettings::SevenStreakEventActiveDays = "1,5";
  SevenStreakSave::currentIndex = 6;
  Manager().DoActionForLevelCompleted();
  EXPECT_EQ(SevenStreakSave::nextEventStartDateUTCTime, Day(4, 8h));

  Manager().JoinEvent();
  // When the last climber falls nobody is left. The share must then be 0, as the prize cannot be
  // divided by zero climbers.
  SevenStreakSave::remainingTotalUserCount = 1;
  Manager().DoActionForLevelLost();
  EXPECT_EQ(SevenStreakSave::remainingTotalUserCount, 0);
  EXPECT_EQ(Manager().GoldEarnAmount(), 0);

  Do("debug reset-seven-streak");
  EXPECT_TRUE(Manager().CanShowAutoPopup());
  EXPECT_FALSE(SevenStreakSave::IsTutorialShown);
}

// Input is blocked while the avatars jump. Hiding the popup in that time must release it, or the
// menu would take no more taps.
TEST_F(SevenStreakTest, ClosingDuringTheJumpsReleasesTheInputAndThePopupReopensCorrectly) {
  ASSERT_TRUE(BeginJoined());
  SevenStreakSave::currentIndex = 6;
  SevenStreakSave::remainingTotalUserCount = 6;
  Do("debug seven-streak-win");
  World->Run(2);
  ASSERT_FALSE(UIFrameHelper::CanUserGiveInput());
  Named(Popup).Get<UIWindow>()->Hide(false);
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());

  Do("tap SevenStreakButton");
  World->Run(6);
  // The interrupted result is not made up for on reopening. The ladder stands at its end: of the 5
  // others, 3.5 is rounded up to 4, and with the player 5 avatars are on step 7.
  EXPECT_FALSE(Named(Popup).Find("success")->IsActive());
  EXPECT_EQ(AvatarsOn(7), 5);
  Do("tap top/info");
  World->Run(1.5);
  EXPECT_THAT(TextOf(Popup, "tutorial/step3/label"), testing::HasSubstr("10 000"));
}

TEST_F(SevenStreakTest, AnInvitationNeverCoversTheLevelStartPopup) {
  ASSERT_TRUE(BeginAtLevel(70, Day(0)));
  // The next climb is set to open at 13:00, so that it becomes available during the test and not
  // at its start.
  SevenStreakSave::state = ClimbState::FinishedFail;
  SevenStreakSave::nextEventStartDateUTCTime = Day(0, 13h);
  ASSERT_TRUE(WinLevel());
  // Waits for the moment when rewards are still being shown but the player can already tap. Play
  // must be tapped in that gap, where an invitation could follow the rewards.
  const auto canPlay = [] { return MenuRewardsManager::IsShowingAnyRewards() && UIFrameHelper::CanUserGiveInput(); };
  ASSERT_TRUE(World->RunUntil(canPlay, 10));
  Do("tap MenuPanel/play");
  ASSERT_TRUE(MenuRewardsManager::IsShowingAnyRewards());
  // Two hours from noon take the clock past 13:00, with the level start popup open.
  Do("away 7200");
  ASSERT_EQ(State(), ClimbState::AvailableForJoining);
  EXPECT_FALSE(World->RunUntil([] { return IsOpen(JoinPopup); }, 10));
  EXPECT_TRUE(IsOpen("LevelStartPopup_WinStreak_Variant_New"));

  // The invitation was put off and not lost: it opens after the next win.
  ASSERT_TRUE(WinLevel());
  EXPECT_TRUE(World->RunUntil([] { return IsOpen(JoinPopup); }, 20));
}

TEST_F(SevenStreakTest, SkippingAConnectLevelDoesNotShowTheLastStepAgain) {
  ASSERT_TRUE(BeginJoined());
  ConnectItemsGameModeRemoteSettings::ConnectLevelActive = true;
  // Names the level after the one won next, so that the connect level comes up on the following
  // play.
  ConnectItemsGameModeRemoteSettings::ConnectLevelInfo = Format("{}_CI3", GlobalSaveData::Level() + 1);
  ASSERT_TRUE(WinLevel());
  TapToContinue();
  ASSERT_TRUE(WaitForQuietMenu());

  Do("tap MenuPanel/play");
  Do("tap LevelStartPopup_ConnectItemsMode/skip");
  // Skipping counts the connect level as played but is no step of the climb, so the popup stays
  // closed and the index remains 1.
  EXPECT_FALSE(World->RunUntil([] { return IsOpen(Popup); }, 4));
  EXPECT_TRUE(ConnectItemsGameModeSaveData::IsCurrentLevelConnectItemsGameModeLevelPlayed());
  EXPECT_EQ(SevenStreakSave::currentIndex, 1);
}

TEST_F(SevenStreakTest, TheSkyFillsPuzzlesAndNarrowWindows) {
  // Compares the height after scaling, since the sky may be enlarged by its scale and not by its
  // rectangle.
  const auto fillsHeight = [](const Object& sky) {
    return sky.GetRect().Height() * sky.GetTransform().LocalScale().y >= sky.Parent()->GetRect().Height();
  };
  ASSERT_TRUE(BeginJoined());
  // A window of 1 to 3, much narrower than usual, makes the parent taller than a sky fitted to the
  // width.
  Engine::Screen::Current().SetWindow({360, 1080});
  Do("tap SevenStreakButton");
  World->Run(1);
  const Object& sky = *Named(Popup).Find("sky");
  EXPECT_TRUE(fillsHeight(sky));
  for (const char* shade : {"shade", "tutorial shade"})
    EXPECT_GE(Named(Popup).Find(shade)->GetRect().Height(), sky.Parent()->GetRect().Height());
  Do("tap top/close");

  Game().StartGameplay("CI6");
  World->Run(3);
  // In a puzzle the same picture is the tiled backdrop. One tile must cover the height, or a seam
  // would show in the sky.
  const Engine::Image& backdrop = *CameraManager::Instance()->boardBgImage;
  ASSERT_EQ(backdrop.type, Engine::ImageType::Tiled);
  ASSERT_EQ(backdrop.sprite.Name(), "events/seven_streak/sky");
  EXPECT_GE(backdrop.NaturalSize().y, backdrop.GetRect().Height()) << "more than one tile";
  EXPECT_TRUE(fillsHeight(backdrop.GetObject()));
}

// Each press of the back key closes the topmost thing alone: the explanation, then the tooltip,
// then the popup. None of the presses may reach the menu and open the question about quitting.
TEST_F(SevenStreakTest, TheBackKeyClosesATooltipFirstAndThenThePopup) {
  ASSERT_TRUE(BeginJoined());
  Do("tap SevenStreakButton");
  Do("tap 7StreakEvent_Popup/info");
  Do("key back");
  World->Run(0.5);
  Do("tap ladder/step4/button");
  ASSERT_TRUE(WaitFor("ExplanationMiniPopup"));
  for (const bool staysOpen : {true, false}) {
    Do("key back");
    World->Run(1);
    EXPECT_FALSE(IsOpen("ExplanationMiniPopup"));
    EXPECT_FALSE(IsOpen("GameQuitPopup"));
    EXPECT_EQ(IsOpen(Popup), staysOpen);
  }
}

// The event unlocks at level 64 and the preview reaches 2 levels ahead, so level 62 is the first
// to show it. The popup names the level and offers no way to join.
TEST_F(SevenStreakTest, TheLockedEventShowsAPreview) {
  SetRemote("FloatingForeshadowingActive", "true");
  SetRemote("FloatingForeshadowingMaxDifference", "2");
  ASSERT_TRUE(BeginAtLevel(62, Day(0)));
  ASSERT_TRUE(RestartAt(Day(0)));
  Do("tap SevenStreakButton");
  ASSERT_TRUE(WaitFor(JoinPopup));
  EXPECT_EQ(TextOf(JoinPopup, "popup/content/available/locked/label"), "Level 64");
  EXPECT_FALSE(Named(JoinPopup).Find("popup/content/available/join")->IsActive());
}

}  // namespace
