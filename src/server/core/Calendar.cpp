/*
 * Works out which run of a repeating event is current, from its schedule and the time alone. The
 * only thing stored is how many seconds each event's clock is ahead of the server's. CurrentRun
 * adds these before it calls RunAt, the debug commands raise them through SkipTo, and SetTimes
 * converts a run back to the server's time for the game.
 */
#include "server/core/Calendar.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "engine/text/DateForms.h"
#include "server/core/Refusal.h"
#include "server/core/Store.h"

namespace Server {

namespace {

using std::chrono::days;
using std::chrono::floor;

// The part of an event's data file that the calendar reads.
struct ScheduledEvent {
  // Empty if the file has no schedule, which CurrentRun turns into a Refusal.
  std::optional<Schedule> schedule;
  BOOST_DESCRIBE_CLASS(ScheduledEvent, (), (schedule), (), ())
};

// How far a debug command has moved the clock of an event.
struct SkippedTime {
  static constexpr auto Table = "skipped_time";
  std::int64_t Seconds = 0;
  BOOST_DESCRIBE_CLASS(SkippedTime, (), (Seconds), (), ())
};

constexpr std::chrono::sys_days FirstDay = std::chrono::year(2018) / 1 / 1;  // a Monday

// With everyDays 14 and firstDay 4, run 0 begins on 5 January 2018 and run 1 on 19 January. Months
// are added to the first of a month, so the date always exists; firstDay comes after that.
std::chrono::sys_days BeginningOf(const Schedule& schedule, int number) {
  const std::chrono::sys_days begin = schedule.everyMonths > 0
                                          ? std::chrono::sys_days(std::chrono::year_month_day(FirstDay) +
                                                                  std::chrono::months(number * schedule.everyMonths))
                                          : FirstDay + days(number * std::max(schedule.everyDays, 1));
  return begin + days(schedule.firstDay);
}

}  // namespace

// Rounds up, so that 0 appears only once the run has ended.
int EventRun::SecondsLeft() const {
  return static_cast<int>(std::max(std::chrono::ceil<std::chrono::seconds>(End - Now).count(), std::int64_t(0)));
}

double EventRun::PartDone() const {
  return std::clamp(static_cast<double>((Now - Start).count()) / static_cast<double>((End - Start).count()), 0.0, 1.0);
}

EventRun RunAt(const Schedule& schedule, Engine::DateTime now) {
  const int daysSince = static_cast<int>((floor<days>(now) - FirstDay).count());
  const int longest = schedule.everyMonths > 0 ? schedule.everyMonths * 31 : std::max(schedule.everyDays, 1);
  // Only a first guess, which the loops correct. With everyMonths 1, 15 March 2020 is day 804, and
  // 804 / 31 gives 25; the second loop raises it to 26. Before the first run the division rounds
  // towards 0, so the first loop goes down to -1.
  int number = (daysSince - schedule.firstDay) / longest;
  while (BeginningOf(schedule, number) > now) --number;
  while (BeginningOf(schedule, number + 1) <= now) ++number;
  const std::chrono::sys_days start = BeginningOf(schedule, number), next = BeginningOf(schedule, number + 1);
  // A run that would last longer than the interval is cut off where the next begins, so runs never
  // overlap.
  return {number, start, schedule.days > 0 ? std::min(start + days(schedule.days), next) : next, now, next};
}

void SetTimes(Engine::JsonValue& event, const EventRun& run, Engine::DateTime now) {
  const auto write = [](Engine::DateTime time) { return Engine::WriteDate(time, "yyyy-MM-dd HH:mm:ss +0000 UTC"); };
  // Only differences are taken from the event's clock. If it reads 11:30 and the run ends at
  // 12:00, then at 10:30 server time the end is written as 11:00.
  event.Set("start_time", write(now - (run.Now - run.Start)));
  event.Set("end_time", write(now + (run.End - run.Now)));
}

EventRun CurrentRun(Store& store, const std::string& name, Engine::DateTime now) {
  const std::optional<Schedule> schedule = ReadData<ScheduledEvent>(name).schedule;
  if (!schedule) throw Refusal("There is no event " + name);
  return RunAt(*schedule, now + std::chrono::seconds(store.Get<SkippedTime>(name).Seconds));
}

static void SkipTo(Store& store, const std::string& name, const EventRun& run, Engine::DateTime time) {
  SkippedTime skipped = store.Get<SkippedTime>(name);
  // Rounding up makes the clock reach the time instead of stopping just short of it. A time that
  // has passed adds 0, so the clock never goes back.
  skipped.Seconds += std::max(std::chrono::ceil<std::chrono::seconds>(time - run.Now).count(), std::int64_t(0));
  store.Put(name, skipped);
}

void EndRun(Store& store, const std::string& name, Engine::DateTime now) {
  const EventRun run = CurrentRun(store, name, now);
  // With days 0 a run ends where the next begins, so this begins the next one as well.
  SkipTo(store, name, run, run.End);
}

void BeginNextRun(Store& store, const std::string& name, Engine::DateTime now) {
  const EventRun run = CurrentRun(store, name, now);
  SkipTo(store, name, run, run.Next);
}

}  // namespace Server
