/*
 * Checks which event the static ProgressiveEventManager considers current, from when to when,
 * without starting the whole game. A test sets a local time, calls ConfigureEvents to build the
 * schedule from the settings, and reads the current event and the remaining time. The manager
 * keeps its schedule between calls, so a test that wants a fresh one resets it first. The tests
 * also cover unusable events, malformed settings, and the change from one event to the next.
 */
#include "engine/base/Text.h"
#include "engine/text/Terms.h"
#include "events/progressive/PlayerEventProgression.h"
#include "events/progressive/ProgressiveEventManager.h"
#include "events/progressive/ProgressiveEventRemoteSettings.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "support/GameTest.h"

namespace {

class ProgressiveScheduleTest : public GameTest, public Tracked {
 protected:
  using Manager = ProgressiveEventManager;
  using Settings = ProgressiveEventRemoteSettings;

  static DateTime Day(int month, int day, int hour = 0) {
    return std::chrono::sys_days(std::chrono::year(2023) / month / day) + std::chrono::hours(hour);
  }
  // Takes the local time, while the clock wants UTC, hence the subtraction: 23:00 at an offset of
  // -8 hours is 07:00 UTC on the next day.
  static void SetLocalTime(DateTime local, int offsetHours = 0) {
    Time::UseSteppedClock(local - std::chrono::hours(offsetHours), std::chrono::hours(offsetHours));
  }
  // Returns 0 when no event runs.
  static int CurrentId() { return Manager::CurrentEvent() ? Manager::CurrentEvent()->eventId : 0; }
  static std::vector<int> ScheduledIds() {
    std::vector<int> ids;
    for (const EventItem& event : Manager::GetEvents()) ids.push_back(event.eventId);
    return ids;
  }
};

TEST_F(ProgressiveScheduleTest, TheBuiltInCycleFollowsTheLocalCalendar) {
  // The first five rows follow one cycle of 4 + 3 + 4 + 3 days from 25 September to 9 October. Two
  // of them would fail if UTC decided: midnight on 29 September at +11 is still the 28th in UTC,
  // and 23:00 on 5 October at -8 is already the 6th, when event 202 would be over.
  const struct {
    DateTime now;
    int offset, id;
    DateTime start, end;
  } cases[] = {
      {Day(9, 25, 10), 0, 201, Day(9, 25), Day(9, 29)}, {Day(10, 1, 8), 0, 203, Day(9, 29), Day(10, 2)},
      {Day(9, 29), 11, 203, Day(9, 29), Day(10, 2)},    {Day(10, 5, 23), -8, 202, Day(10, 2), Day(10, 6)},
      {Day(10, 8, 23), 0, 203, Day(10, 6), Day(10, 9)}, {Day(9, 10, 12), 0, 201, Day(9, 10), Day(9, 14)},
  };
  for (const auto& each : cases) {
    SetLocalTime(each.now, each.offset);
    Manager::ConfigureEvents();
    // Fatal, because the lines below dereference the current event, which is null when the id is
    // 0.
    ASSERT_EQ(CurrentId(), each.id);
    EXPECT_EQ(Manager::CurrentEvent()->startDate, each.start) << Manager::CurrentEvent()->ToString();
    EXPECT_EQ(Manager::GetRemainingTime(), each.end - each.now);
  }
  // The schedule holds the cycle of four events twice.
  EXPECT_THAT(ScheduledIds(), testing::ElementsAre(201, 203, 202, 203, 201, 203, 202, 203));
  EXPECT_EQ(Manager::GetEventItemFromId(202)->StepCount(), 25);
  EXPECT_EQ(Manager::GetEventItemFromId(203)->StepCount(), 20);

  Engine::Terms::Current().SetLanguage("tr");
  EXPECT_EQ(Manager::CurrentEvent()->GetEventName(), "Pusula Avı");
  Engine::Terms::Current().SetLanguage("de");
  EXPECT_EQ(Manager::CurrentEvent()->GetEventName(), "Compass Hunt");

  // Drops the schedule of the cases above, which would otherwise still be there on this earlier
  // date.
  Manager::ResetStaticVariables();
  SetLocalTime(Day(9, 8));
  Manager::ConfigureEvents();
  EXPECT_EQ(CurrentId(), 0) << "no event runs before the start date";
}

TEST_F(ProgressiveScheduleTest, UnusableEventsAreLeftOut) {
  SetLocalTime(Day(9, 11));
  // Id 9 is not configured, so it has to be skipped like an unusable event.
  Settings::ProgressiveEventOrder = R"({"idOrder":[1,9,2]})";
  const std::string good = R"("eventName":{"en":"A"},"missionType":7,"missionCounts":[5],"rewardTypes":[1,1],)"
                           R"("rewardAmounts":[3],"eventDuration":2)";
  // Each pair spoils one field of event 1, while event 2 keeps the good text. What remains of the
  // order is event 2, once in each of the two rounds.
  const std::pair<const char*, const char*> faults[] = {{R"({"en":"A"})", "{}"}, {"[5]", "[]"},     {"[5]", "[5,6]"},
                                                        {"[5]", "[0]"},          {"[1,1]", "[77]"}, {":2", ":0"},
                                                        {"[3]", "[-300]"},       {":7", ":777"}};
  for (const auto& [from, to] : faults) {
    Settings::ProgressiveEventConfig =
        R"({"events":[{"eventId":1,)" + Engine::Replace(good, from, to) + R"(},{"eventId":2,)" + good + "}]}";
    Manager::ResetStaticVariables();
    Manager::ConfigureEvents();
    EXPECT_THAT(ScheduledIds(), testing::ElementsAre(2, 2)) << to;
  }
}

TEST_F(ProgressiveScheduleTest, MalformedSettingsLeaveTheScheduleAsItWas) {
  SetLocalTime(Day(9, 11));
  int configured = 0;
  Signals::Get<ProgressiveEventsAreConfigured>().AddListener(this, [&configured] { ++configured; });
  Manager::ConfigureEvents();
  const std::pair<std::string*, const char*> cases[] = {
      {&Settings::ProgressiveEventConfig, "{"},
      {&Settings::ProgressiveEventConfig, "null"},
      {&Settings::ProgressiveEventOrder, ""},
      {&Settings::ProgressiveEventOrder, R"({"idOrder":[7]})"},
      {&Settings::ProgressiveEventsStartDate, "2023-09-11"},
      {&Settings::ProgressiveEventsStartDate, "31/02/2023"},
  };
  for (const auto& [setting, text] : cases) {
    // Keeps the valid text so that each round has just one bad setting. The count of the signal
    // must stay at the 1 of the first call, and the eight scheduled events must remain.
    const std::string before = std::exchange(*setting, text);
    Manager::ConfigureEvents();
    *setting = before;
    EXPECT_EQ(configured, 1) << text;
    EXPECT_EQ(ScheduledIds().size(), 8) << text;
  }
}

TEST_F(ProgressiveScheduleTest, TheSwitchWaitsForRewardsAndSurvivesClockChanges) {
  SetLocalTime(Day(9, 28, 23), 2);
  // The other tests get by with static calls; here an instance has to exist before the signals are
  // dispatched.
  Object::New("manager").Add<ProgressiveEventManager>();
  Manager::ConfigureEvents();
  int switches = 0;
  Signals::Get<NewProgressiveEventStarted>().AddListener(this, [&switches] { ++switches; });

  // The same instant at an offset of one hour instead of two: local time falls from 23:00 to
  // 22:00, which leaves two hours until midnight.
  Time::UseSteppedClock(Time::Utc(), std::chrono::hours(1));  // daylight saving time ends
  EXPECT_EQ(Manager::GetRemainingTime(), std::chrono::hours(2));

  SetLocalTime(Day(9, 29));
  PlayerEventProgression::HasWaitingProgress = true;
  // Asked repeatedly after the end, the manager has to stay at zero while progress is waiting to
  // be shown.
  for (int call = 0; call < 2; ++call) EXPECT_EQ(Manager::GetRemainingTime().count(), 0);
  Signals::Get<MenuRewardsDataAnimationFinished>().Dispatch();
  // Both signals report the end of the rewards, yet only one switch may follow.
  Signals::Get<OnMenuRewardsAreInterrupted>().Dispatch();
  PlayerEventProgression::HasWaitingProgress = false;
  EXPECT_EQ(CurrentId(), 203);
  EXPECT_EQ(switches, 1);

  SetLocalTime(Day(9, 27));  // set back
  // Event 203 stays although its start now lies ahead: from 27 September to its end on 2 October
  // are five days.
  EXPECT_EQ(Manager::GetRemainingTime(), std::chrono::days(5));
  SetLocalTime(Day(10, 31));  // beyond the schedule
  // 31 October is 36 days after 25 September, which is two cycles of 14 days and 8 more. Day 8
  // falls into event 202, which covers days 7 to 10 and so has three days left.
  EXPECT_EQ(Manager::GetRemainingTime(), std::chrono::days(3));
  EXPECT_EQ(CurrentId(), 202);
  EXPECT_EQ(switches, 2);
}

}  // namespace
