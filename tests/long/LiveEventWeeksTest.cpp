/*
 * Simulates weeks of daily play on a stepped clock to see that live events start, pay and end.
 * Each simulated day restarts the game at 17h, answers popups until the menu is free, plays some
 * levels and answers again. AnswerPopups is the centre of this: it finds the top popup, taps one
 * of its buttons and looks again a quarter of a second later. What happened is judged mostly at
 * the end, from the analytics recorded over all days, so the recorder is created before the day
 * loop.
 */
#include <set>

#include "engine/input/Seen.h"
#include "engine/objects/Objects.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "events/progressive/PlayerEventSaveData.h"
#include "events/rush/RushEventManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "store/retention/MilestoneRewards.h"
#include "support/LiveEventTest.h"
#include "support/LiveServer.h"
#include "support/RecordedAnalytics.h"
#include "ui/framework/UIFrame.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

using namespace std::chrono_literals;

// A player who joins and claims whatever the popups offer, and buys nothing.
class LiveEventWeeksTest : public LiveEventTest {
 protected:
  // Returns once the menu has been free for two seconds. Fails when the player is stuck.
  testing::AssertionResult AnswerPopups() {
    // Counts free steps in a row; a popup or blocked input sets it back to zero. Eight steps of
    // 0.25 seconds make the two seconds, and 400 steps give up after 100 seconds of game time.
    int quietSteps = 0;
    for (int step = 0; step < 400; ++step) {
      World->Run(0.25);
      const UIWindow* popup = TopPopup();
      quietSteps = !popup && UIFrameHelper::CanUserGiveInput() ? quietSteps + 1 : 0;
      if (quietSteps == 8) return testing::AssertionSuccess();
      if (popup)
        Answer(*popup);
      else if (quietSteps == 0)
        TapNamed("collect");  // the reward of a step of the progressive event
    }
    return testing::AssertionFailure() << "stuck in " << (TopPopup() ? TopPopup()->ScreenId() : "a blocked menu");
  }

  // Tries the button directly, then opens each reachable "more", as the column is not known. The
  // second tap's result is not used: the outcome is that of AnswerPopups alone.
  testing::AssertionResult Visit(const std::string& buttonName) {
    if (!TapNamed(buttonName)) {  // it may wait behind its column's "more"
      TapNamed("more", true);
      TapNamed(buttonName);
    }
    return AnswerPopups();
  }

  // Screen ids of the popups that Answer has met. They add up over the restarts of a test.
  std::set<std::string> seen;

 private:
  // The last match in the order of the object tree wins, and null means that no popup is open. The
  // reward screen is named separately so that it counts even if it is not marked as a popup.
  static const UIWindow* TopPopup() {
    const UIWindow* top = nullptr;
    for (const UIWindow* window : UIFrameHelper::UIFrame->GetObject().GetAllInChildren<UIWindow>())
      if (window->IsVisible() && (window->IsPopup() || window->ScreenId() == "BaseRewardEarnPopup")) top = window;
    return top;
  }

  bool Tap(const GenericButton& button) {
    const std::optional<Vec2> point = Engine::TouchablePoint(button.GetObject());
    if (!point || !button.IsInteractable()) return false;
    // The tap command counts y from the opposite edge: on a screen 1920 high, a point at y 200 is
    // tapped at 1720.
    Do(Format("tap {} {}", point->x, Engine::Screen::Current().Height() - point->y));
    return true;
  }

  // Without "all" it goes on past buttons that cannot be touched until one tap succeeds. With it,
  // each touchable button of that name is tapped.
  bool TapNamed(const std::string& buttonName, bool all = false) {
    bool hasTapped = false;
    for (const GenericButton* button : Engine::Objects::Current().Root().GetAllInChildren<GenericButton>())
      if ((all || !hasTapped) && button->GetObject().Name() == buttonName) hasTapped |= Tap(*button);
    return hasTapped;
  }

  void Answer(const UIWindow& popup) {
    seen.insert(popup.ScreenId());
    const auto buttons = popup.GetObject().GetAllInChildren<GenericButton>();
    // The order is the priority: names are the outer loop, so a popup with both "join" and "close"
    // is joined. One successful tap ends the call.
    for (const char* name : {"tutorial", "join", "claim", "collect", "newLeague", "chest", "continue", "close"})
      for (const GenericButton* button : buttons)
        if (button->GetObject().Name() == name && Tap(*button)) return;
    if (UIFrameHelper::CanUserGiveInput()) Do("tap 540 200");  // "tap to continue"
  }
};

TEST_F(LiveEventWeeksTest, EveryEventStartsPaysAndEndsInFourWeeksOfDailyPlay) {
  SetRemote("TriplePlaneEventActiveDays", "5,6,7");
  SetRemote("TriplePlaneWinRequirement", "4");
  SetRemote("MilestoneRewardsActive", "true");
  SetRemote("LimitedTimeOfferAutoPopupType", "2");
  SetRemote("PiggyBankAutoPopType", "1");
  ASSERT_TRUE(BeginAtLevel(250, Day(-1)));
  GlobalSaveData::SetUsername("Robin");
  RushEventSaveData::isAutoPopupTutorialShownBefore = true;
  SaveManager::SaveAll();

  RecordedAnalytics analytics;
  std::string planeDays, blasterDays, huntDays;
  for (int day = 0; day < 28; ++day) {
    SCOPED_TRACE(Format("day {}", day));
    const auto offset = day < 13 ? 1h : 2h;  // daylight saving time begins on the second Sunday
    ASSERT_TRUE(RestartAt(Day(day, 17h), offset));
    ASSERT_TRUE(AnswerPopups());
    ASSERT_TRUE(Visit("RushButton"));
    EXPECT_EQ(RushEventManager::IsRushEventActive(), day % 7 < 4);
    if (day % 2 == 0) Do("debug rush-score 1000");
    ASSERT_TRUE(Visit("SevenStreakButton"));

    if (day == 17) {
      ASSERT_TRUE(LoseLevel());
      ASSERT_TRUE(AnswerPopups());
    }
    for (int level = 0; level < 2; ++level) {
      ASSERT_TRUE(WinLevel());
      ASSERT_TRUE(AnswerPopups());
    }
    // Each string gets one character a day, so its index is the day. The state is taken after the
    // day's first two wins and before the extra Sunday ones.
    planeDays += TriplePlaneEventManager::Instance()->GetIsActive() ? '#' : '.';
    blasterDays += DoubleColorBlasterEventManager::Instance()->GetIsActive() ? '#' : '.';

    ASSERT_TRUE(Visit("hunt"));
    // The expected ids are 201 to 203, which leaves one digit a day.
    huntDays += Engine::ToText(PlayerEventSaveData::EventID() - 200);
    EXPECT_GT(PlayerEventSaveData::CurrentMissionStep(), 0);

    for (int level = 0; day % 7 == 6 && level < 5; ++level) {  // Sundays have enough wins for a seven streak.
      ASSERT_TRUE(WinLevel());
      ASSERT_TRUE(AnswerPopups());
    }

    // Stays away a little over an hour, then visits the rush event a second time on the same day.
    Do("away 3700");
    ASSERT_TRUE(AnswerPopups());
    ASSERT_TRUE(Visit("RushButton"));
    EXPECT_TRUE(analytics.EconomyAddsUp());
  }

  EXPECT_EQ(planeDays, ".....##.....##.....##.....##");
  // The blaster goes off on day 17, the day of the lost level, and is back on day 21, after the
  // five extra wins of day 20.
  EXPECT_EQ(blasterDays, "....#############....#######");
  // The id changes on the first and fifth day of each week. That makes eight events in four weeks,
  // the number of joins expected below.
  EXPECT_EQ(huntDays, "2222333111133322223331111333");
  const auto count = [&](const char* name, const std::string& members) {
    // Kept in a local so that begin and end belong to the same container.
    const auto events = analytics.Named(name);
    return std::count_if(events.begin(), events.end(), testing::Matches(HasMembers(members)));
  };
  // One join for each active day: four days in each of four weeks.
  EXPECT_EQ(count("event_join", R"({"event_type": "rush_event"})"), 16);
  EXPECT_EQ(count("event", R"({"event_type": "rush_event", "mission_status": "finished"})"), 16);
  // Only even days get the debug score, and eight of the sixteen active days are even: 0, 2, 8,
  // 10, 14, 16, 22 and 24.
  EXPECT_EQ(count("event", R"({"event_type": "rush_event", "mission_status": "claimed"})"), 8);
  EXPECT_EQ(count("event_join", R"({"event_type": "progressive_event"})"), 8);
  EXPECT_GE(count("event", R"({"event_type": "progressive_event", "mission_status": "claimed"})"), 8);
  // One streak starts each day. The four Sundays reach seven wins, two plus five, and are claimed;
  // the other 24 days fail.
  EXPECT_EQ(count("event", R"({"event_type": "seven_streak_event", "mission_status": "start"})"), 28);
  EXPECT_EQ(count("event", R"({"event_type": "seven_streak_event", "mission_status": "fail"})"), 24);
  EXPECT_EQ(count("event", R"({"event_type": "seven_streak_event", "mission_status": "claimed"})"), 4);
  EXPECT_TRUE(seen.contains("ProgressiveEvent_PopUp"));
  EXPECT_THAT(seen, testing::IsSupersetOf({"RushEventPopup", "TriplePlane_Popup", "DoubleWindmill_Popup"}));
  EXPECT_THAT(seen, testing::IsSupersetOf({"LimitedTimeOffersEventPopup", "PiggyBankPopup"}));
  EXPECT_EQ(MilestoneRewardsSaveData::LastWonMilestoneReward, 3);
}

// Both races come three times in six weeks. The player joins when the popups offer it, and again after a lost race.
TEST_F(LiveEventWeeksTest, AnAveragePlayerWinsSomeRacesAndLosesSome) {
  // Level 1000 stays out of reach: the player starts at 250 and plays at most 18 days of eight
  // levels. These events therefore cannot put their popups between the races.
  for (const char* other : {"RushEventUnlockLevel", "SevenStreakEventUnlockLevel", "ProgressiveEventStartLevel"})
    SetRemote(other, "1000");
  for (const char* other : {"ChainRewardsEventActive", "JourneyPassIsActive"}) SetRemote(other, "false");
  // A whole number of fortnights is added, so day 0 is a Monday like the calendar's first day.
  const DateTime begin =
      std::chrono::sys_days(2018y / 1 / 1) + std::chrono::days(14 * 218);  // the calendar's first day
  RecordedAnalytics analytics;
  for (int day = 0; day < 42; ++day) {
    SCOPED_TRACE(Format("day {}", day));
    Kill();
    Time::UseSteppedClock(begin + std::chrono::days(day) + 17h, day < 13 ? 1h : 2h);
    const LiveServer server(*World);
    ASSERT_TRUE(Begin() && WaitFor("MenuPanel"));
    if (day == 0) Do("debug level 250");
    ASSERT_TRUE(AnswerPopups());
    for (int level = 0; day % 7 > 0 && day % 7 < 4 && level < 8; ++level) {
      if (level == 3) Do("away 7200");
      // Loses each game where day plus level leaves 4 when divided by 5. On day 1 that is level
      // index 3, on day 2 indexes 2 and 7.
      ASSERT_TRUE((day + level) % 5 == 4 ? LoseLevel() : WinLevel());
      ASSERT_TRUE(AnswerPopups());
    }
    // The next day begins with Kill, so progress is written first.
    SaveManager::SaveAll();
  }
  for (const std::string race : {"levelrace_event", "winstreak_event"}) {
    int won = 0, lost = 0;
    for (const Engine::JsonValue& event : analytics.Named("event")) {
      if (event["event_type"] != race) continue;
      won += event["mission_status"] == "claimed";
      // A second start within one event means that the first race was lost, since the player joins
      // again only then.
      lost += event["mission_status"] == "start" && event["join_count"] == 2;
    }
    std::cout << Format("{}: {} won, {} lost\n", race, won, lost);
    EXPECT_GT(won, 0) << race;
    EXPECT_GT(lost, 0) << race;
  }
}

// A player who has won every level plays four seasons of the league, much in every second one, and two badge races.
TEST_F(LiveEventWeeksTest, TheLeaguePaysThoseWhoPlayMuchAndABadgeRaceIsPaid) {
  for (const char* other : {"RushEventUnlockLevel", "SevenStreakEventUnlockLevel", "ProgressiveEventStartLevel"})
    SetRemote(other, "1000");
  for (const char* other : {"ChainRewardsEventActive", "JourneyPassIsActive", "LevelRaceActive",
                            "StreakVoyageEventActive", "TeamBattleEventIsActive", "TeamProgressiveEventIsActive"})
    SetRemote(other, "false");
  LocalRemoteConfigPlatform::Overrides.erase("LevelOrder");  // the league follows 650 levels

  // Follows the play button into the league, through the result of the season before, up to the next round.
  const auto enterLeague = [&]() -> testing::AssertionResult {
    for (int tries = 0; tries < 6; ++tries) {
      Do("tap MenuPanel/play");
      World->Run(3);
      if (IsOpen("EndlessLeague_EnterPopUp")) {
        Do("tap EndlessLeague_EnterPopUp/confirm");
        if (!WaitFor("EndlessLeagueInfoPopup")) return testing::AssertionFailure() << "the gates stay closed";
        Do("tap EndlessLeagueInfoPopup/confirm");
        World->Run(2);
      }
      // Read before AnswerPopups, which answers the round's popup and so takes it off the screen.
      const bool isRoundOffered = IsOpen("LevelStartPopup_WinStreak_Variant_New");
      if (const auto answered = AnswerPopups(); !answered) return answered;
      if (isRoundOffered) return testing::AssertionSuccess();
    }
    return testing::AssertionFailure() << "no round is offered";
  };

  RecordedAnalytics analytics;
  // The 29th day opens the league once more after four full weeks, so that the fourth season's
  // result can be met too.
  for (int day = 0; day < 29; ++day) {
    SCOPED_TRACE(Format("day {}", day));
    ASSERT_TRUE(RestartLiveAt(Day(day, 17h), day < 13 ? 1h : 2h));
    if (day == 0) Do("debug level 651");
    World->Run(10);
    ASSERT_TRUE(AnswerPopups());
    Do("debug stars 0");  // the town comes first
    ASSERT_TRUE(enterLeague());
    const bool isBadgeRace = day % 14 >= 4 && day % 14 < 7;
    // Badge races fall on days 4 to 6 and 18 to 20. Only their eight levels reach index 5, the one
    // that is lost.
    for (int level = 0; level < (isBadgeRace ? 8 : 3); ++level) {
      ASSERT_TRUE(level == 5 ? LoseLevel() : WinLevel());
      ASSERT_TRUE(AnswerPopups());
    }
    // Weeks 0 and 2 send seven more scores a day, weeks 1 and 3 none. The two league payments
    // expected below match those two busy seasons.
    const int roundsNotPlayedOut = day / 7 % 2 == 0 ? 7 : 0;  // to save time
    for (int round = 0; round < roundsNotPlayedOut; ++round) EndlessLeagueManager::SendScore();
    World->Run(5);
    SaveManager::SaveAll();
  }
  const auto countPaid = [&](const char* members) {
    const auto events = analytics.Named("diff");
    return std::count_if(events.begin(), events.end(), testing::Matches(HasMembers(members)));
  };
  EXPECT_EQ(countPaid(R"({"reason": "endless_league"})"), 2);
  EXPECT_GT(countPaid(R"({"reason": "badge_event", "reason_action": "badge_event_earn"})"), 0);
}

}  // namespace
