#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/data/RecordDescription.h"
#include "engine/frame/Time.h"
#include "server/core/Data.h"

namespace Server {

class Store;

// When an event runs, as the member "schedule" of its data file. Days and months count from Monday, 1 January 2018,
// UTC. These are three days of every second week: {"everyDays": 14, "firstDay": 4, "days": 3}
struct Schedule {
  int everyDays = 7;
  int everyMonths = 0;  // replaces everyDays if it is not 0
  int firstDay = 0;
  int days = 0;  // 0: until the next run begins
  BOOST_DESCRIBE_CLASS(Schedule, (), (everyDays, everyMonths, firstDay, days), (), ())
  static constexpr Engine::Note Notes[] = {{"everyDays", 0, Between<1, 3650>},
                                           {"everyMonths", 0, Between<0, 120>},
                                           {"firstDay", 0, Between<0, 3650>},
                                           {"days", 0, Between<0, 3650>}};
};

// One run of an event. All times are on the event's own clock, because a debug command can skip the rest of a run.
struct EventRun {
  int Number = 0;  // rises by 1 with each run
  Engine::DateTime Start, End, Now;
  Engine::DateTime Next = {};  // when the following run begins

  bool IsRunning() const { return Now < End; }  // otherwise it is over, and the next has not begun
  int SecondsLeft() const;
  double PartDone() const;  // from 0 to 1
};

// The run that has begun last.
EventRun RunAt(const Schedule& schedule, Engine::DateTime now);

// Sets the members start_time and end_time of an event, as the game reads them.
void SetTimes(Engine::JsonValue& event, const EventRun& run, Engine::DateTime now);

// The event whose schedule is in assets/server/<name>.json. Throws Refusal if there is none.
EventRun CurrentRun(Store& store, const std::string& name, Engine::DateTime now);
// Moves the event's clock to the end of its run, or to the beginning of the next one.
void EndRun(Store& store, const std::string& name, Engine::DateTime now);
void BeginNextRun(Store& store, const std::string& name, Engine::DateTime now);

}  // namespace Server
