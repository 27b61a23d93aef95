/*
 * Checks how wins, losses, killed levels and the weekday switch two boost events on and off. The
 * first test drives one manager directly: it steps the clock, dispatches level signals and
 * compares the saved counter with a table. The others play the running game through taps and a
 * simulated clock, and look at popups, reported clicks and menu buttons.
 */
#include "board/grid/BoardSettings.h"
#include "engine/input/Seen.h"
#include "events/boosts/BoostDayData.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "player/GlobalSaveData.h"
#include "support/GameTest.h"
#include "support/LiveEventTest.h"
#include "support/RecordedAnalytics.h"
#include "support/ShowsScreen.h"

namespace {

class BoostDayRulesTest : public GameTest {};

// With a requirement of 3, mode 0 keeps the counter through a loss while the boost is still off,
// so WWLW ends at 3 and on. Once the boost is on, a loss or a kill clears the counter, as in WWWWL
// and WWWK. Mode 1 clears it on a loss even before that, so WWL ends at 0.
TEST_F(BoostDayRulesTest, TheCounterFollowsLevelResultsAndEventDays) {
  using namespace std::chrono_literals;
  using Remote = TriplePlaneEventRemoteSettings;
  // W win, C win of a connect-items level, L loss, K killed during a level, + next day, 7 the same day of the next
  // week.
  const struct {
    // Day 5 is a Friday, the weekday on which each row starts. With "5,6,7" the counter lasts for
    // one weekend, so WWW7W is back at 1 on the next Friday. With seven days there is no gap and
    // WW7WW goes on to 4.
    const char *days, *play;
    int mode, counter;
    bool isOn;
  } cases[] = {{"1,2,3,4,5,6,7", "WWLW", 0, 3, true},
               {"1,2,3,4,5,6,7", "WWL", 1, 0, false},
               {"1,2,3,4,5,6,7", "WWWWL", 0, 0, false},
               {"1,2,3,4,5,6,7", "WCW", 0, 2, false},
               {"1,2,3,4,5,6,7", "WWK", 0, 2, false},
               {"1,2,3,4,5,6,7", "WWWK", 0, 0, false},
               {"1,2,3,4,5,6,7", "WW7WW", 0, 4, true},
               {"5,6,7", "W+W+W", 0, 3, true},
               {"5,6,7", "WWW+++", 0, 0, false},
               {"5,6,7", "WWW7W", 0, 1, false},
               {"x,1", "WWW", 0, 0, false}};
  auto& manager = Object::New("event").Add<TriplePlaneEventManager>();
  for (const auto& row : cases) {
    SCOPED_TRACE(Format("{} on {}", row.play, row.days));
    // One manager serves all rows, so the saved counter has to be cleared before each of them.
    SaveClasses::ResetStaticVariables();
    DateTime now = std::chrono::sys_days(2026y / 3 / 6) + 12h;  // a Friday
    GlobalSaveData::_level = 250;
    Remote::TriplePlaneEventActive = true;
    Remote::TriplePlaneWinRequirement = 3;
    Remote::TriplePlaneEventMode = row.mode;
    Remote::TriplePlaneEventActiveDays = row.days;
    for (const char step : std::string_view(row.play)) {
      now += std::chrono::days(step == '+' ? 1 : step == '7' ? 7 : 0);
      Time::UseSteppedClock(now);
      // Stands in for the start of a level: the result that follows is judged by whether the boost
      // was on at that moment.
      manager.SetHasLevelStartedWithActiveEvent(manager.GetIsActive());
      // Set for every step, because the difficulty of an earlier C would otherwise still apply to
      // a later W.
      LevelManager::SetLastWonLevelDifficulty(step == 'C' ? LevelDifficulty::CI : LevelDifficulty::N);
      if (step == 'K') Signals::Get<GameIsClosedOrCrashedOnGameplay>().Dispatch();
      if (step == 'W' || step == 'C' || step == 'L') Signals::Get<LevelFinished>().Dispatch(step != 'L');
    }
    EXPECT_EQ(manager.GetIsActive(), row.isOn);
    EXPECT_EQ(TriplePlaneEventSaveData::_currentStreak, row.counter);
  }
}

class BoostDayTest : public LiveEventTest {};

TEST_F(BoostDayTest, BothBoostsAreAnnouncedInTurnSurviveAKillAndEndWithALoss) {
  ShowsScreen("DoubleWindmill_Popup");
  ShowsScreen("TriplePlane_Popup");
  SetRemote("TriplePlaneWinRequirement", "1");
  SetRemote("DoubleBlasterWinRequirement", "1");
  SetRemote("AutoPopupMaxCountAtOnce", "2");
  SetRemote("ProgressiveEventStartLevel", "999");  // its reward would come before the popups
  ASSERT_TRUE(BeginAtLevel(249, Day(5)));
  ASSERT_TRUE(WinLevel());
  // Created after the win, so that the list below holds just the clicks made in the two popups.
  RecordedAnalytics analytics;
  for (const std::string popup : {"TriplePlane_Popup", "DoubleWindmill_Popup"}) {
    ASSERT_TRUE(WaitFor(popup));
    // One popup is operated by its buttons and the other by the back key; both must report the
    // same three kinds of click.
    Do(popup == "TriplePlane_Popup" ? "tap " + popup + "/activation/continue" : "key back");
    World->Run(0.1);
    Do(popup == "TriplePlane_Popup" ? "tap " + popup + "/tutorial" : "key back");
    World->Run(2);  // so that the contact sheets show the popup without its overlays
    Do("tap " + popup + "/close");
  }
  EXPECT_THAT(analytics.Clicks(),
              testing::ElementsAre("triple_plane_popup/information", "triple_plane_tutorial_popup/exit_button",
                                   "triple_plane_popup/exit_button", "double_color_blaster_popup/information",
                                   "double_color_blaster_tutorial_popup/exit_button",
                                   "double_color_blaster_popup/exit_button"));

  ASSERT_TRUE(RestartAt(Day(6)));
  EXPECT_FALSE(TriplePlaneEventSaveData::isEventJustActivated);
  ASSERT_TRUE(LoseLevel());
  // The flag keeps the state from the start of the level, while the loss has already switched the
  // boost itself off.
  EXPECT_TRUE(TriplePlaneEventManager::Instance()->HasLevelStartedWithActiveEvent);
  EXPECT_TRUE(DoubleColorBlasterEventManager::Instance()->HasLevelStartedWithActiveEvent);
  EXPECT_FALSE(TriplePlaneEventManager::Instance()->GetIsActive());
  EXPECT_FALSE(DoubleColorBlasterEventManager::Instance()->GetIsActive());
}

TEST_F(BoostDayTest, TheButtonsComeAndGoAtMidnight) {
  using namespace std::chrono_literals;
  SetRemote("TriplePlaneEventActiveDays", "5");
  SetRemote("DoubleBlasterEventActiveDays", "6");
  ASSERT_TRUE(BeginAtLevel(260, Day(4)));
  // Five seconds after 23:59 it is still day 5; another 60 seconds lead to about 00:00:05 on day
  // 6, and the buttons must change places without a restart.
  ASSERT_TRUE(RestartAt(Day(4, 23h + 59min)));
  World->Run(5);
  const auto shown = [](const char* button) { return !Engine::FindActive(button).empty(); };
  EXPECT_TRUE(shown("TriplePlaneButton"));
  EXPECT_FALSE(shown("DoubleColorBlasterButton"));
  World->Run(60);
  EXPECT_FALSE(shown("TriplePlaneButton"));
  EXPECT_TRUE(shown("DoubleColorBlasterButton"));
}

}  // namespace
