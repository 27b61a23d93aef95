/*
 * Checks configured events and turns them into a dated schedule. FindFault judges the raw lists,
 * and EventItem::Initialize pairs them up into missions, which it can do without a range error
 * only if each step has a reward type and amount. EventHolder::Initialize then builds the missions
 * of all events and copies them, in the given order, into consecutive occurrences.
 */
#include "events/progressive/EventItem.h"

#include <algorithm>

#include "engine/data/EnumWords.h"
#include "engine/data/Record.h"
#include "engine/text/DateForms.h"
#include "engine/text/Terms.h"

namespace {

constexpr int LongestEventInDays = 3650;  // keeps the dates of the schedule in range

}  // namespace

MissionClass ClassOfMission(EventMissionType missionType) {
  using enum EventMissionType;
  // Both ends are included. The classes therefore depend on the order of the enumerators, and one
  // inserted inside a range joins that class.
  const auto isBetween = [missionType](auto first, auto last) { return missionType >= first && missionType <= last; };
  if (isBetween(DestroyGreenPiece, DestroyPurplePiece)) return MissionClass::DestroyColor;
  if (isBetween(CreatePropeller, CreateColorBlaster)) return MissionClass::Create;
  if (isBetween(UsePropeller, UseColorBlaster)) return MissionClass::Use;
  if (isBetween(DestroyWithPropeller, DestroyWithColorBlaster)) return MissionClass::DestroyWith;
  return MissionClass::Other;
}

std::string EventMission::ToString() const {
  return Format("Do this mission {0} times for {1} {2}s\n", missionCount, rewardAmount,
                Engine::EnumName(eventRewardType));
}

std::string EventItem::FindFault() const {
  if (eventName.empty()) return "it has no name";
  if (eventDuration < 1 || eventDuration > LongestEventInDays) return "its duration is out of range";
  if (ClassOfMission(missionType) == MissionClass::Other) return "its mission is unknown";
  if (missionCounts.empty()) return "it has no steps";
  // The shorter of the two reward lists must cover all steps. Surplus entries are accepted, and
  // Initialize ignores them.
  if (std::min(rewardTypes.size(), rewardAmounts.size()) < missionCounts.size()) return "a step has no reward";
  for (std::size_t i = 0; i < missionCounts.size(); ++i) {
    if (missionCounts[i] < 1) return "a step asks for less than one item";
    // Checked here because Initialize casts the number to the enumeration without a test of its
    // own.
    if (rewardTypes[i] < 1 || rewardTypes[i] > static_cast<int>(EventRewardType::DoubleBoosterTimed))
      return "a step has an unknown reward";
    if (rewardAmounts[i] < 1) return "a step has a reward of less than 1";
  }
  return {};
}

void EventItem::Initialize() {
  missions.clear();
  for (std::size_t i = 0; i < missionCounts.size(); ++i)
    missions.push_back({missionCounts[i], static_cast<EventRewardType>(rewardTypes.at(i)), rewardAmounts.at(i)});
}

void EventItem::ConfigureDates(DateTime start) {
  startDate = start;
  endDate = start + std::chrono::days(eventDuration);
}

std::string EventItem::GetEventName() const {
  if (const auto found = eventName.find(Engine::Terms::Current().Language()); found != eventName.end())
    return found->second;
  return eventName.empty() ? std::string() : eventName.begin()->second;
}

// The id alone would not do, since the schedule repeats it in its second cycle; the end date tells
// the two apart.
std::string EventItem::Run() const { return Format("{}/{}", eventId, Engine::WriteDate(endDate, "yyyy-MM-dd")); }

std::string EventItem::ToString() const {
  const auto text = [](DateTime date) { return Engine::WriteJson(date); };
  std::string lines = Format("Event ID: {0}\nEvent Duration: {1}\nEventStart -> {2}\n EndDate -> {3}\n Missions Are:\n",
                             eventId, eventDuration, text(startDate), text(endDate));
  for (const EventMission& mission : missions) lines += mission.ToString();
  return lines;
}

const EventItem* EventHolder::Find(int eventId) const {
  const auto found = std::ranges::find(events, eventId, &EventItem::eventId);
  return found == events.end() ? nullptr : &*found;
}

// With event 1 lasting 3 days, event 2 lasting 2 and the order {2, 1}, the occurrences cover days
// 0-2, 2-5, 5-7 and 7-10 from the start. An unknown id is skipped without leaving a gap, and an
// event that the order does not name drops out.
void EventHolder::Initialize(const OrderHolder& order, DateTime cycleStart) {
  // The missions must exist before the loop below, because the occurrences are copies that take
  // them along.
  for (EventItem& event : events) event.Initialize();
  std::vector<EventItem> schedule;
  for (int cycle = 0; cycle < 2; ++cycle)
    for (const int id : order.idOrder)
      if (const EventItem* event = Find(id)) {
        const DateTime start = schedule.empty() ? cycleStart : schedule.back().endDate;
        schedule.emplace_back(*event).ConfigureDates(start);
      }
  // Replaced only now, as Find looks up the configured events until the last occurrence is copied.
  events = std::move(schedule);
}
