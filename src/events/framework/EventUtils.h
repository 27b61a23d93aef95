#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "events/framework/EventTypes.h"
#include "foundation/enums/RewardTypes.h"

class IBannerJoinEvent;

using EventDays = std::vector<int>;  // 1 is Monday, 7 and 0 are Sunday

// Schedules of the events that run on chosen weekdays, all in local time, and readers for their remote settings.
class EventUtils {
 public:
  // Reads "5,6,7". A part that is no number is left out with a warning, so read once and keep the result.
  static EventDays ParseDays(std::string_view text);
  // Reads "h:mm". Malformed text gives a warning and the value of `fallback`.
  static std::chrono::minutes ParseHoursAndMinutes(std::string_view text, std::string_view fallback);
  static std::optional<int> ParseWholeNumber(std::string_view text);

  static bool CheckForDaySuitabilityForEvent(DateTime dateTimeToCheck, const EventDays& allowedDays);
  static bool CheckForDaySuitabilityForEvent(const EventDays& allowedDays);  // today

  // 23:59:59.999 on the last day of the unbroken run of event days around the date; with all seven days the run ends
  // on Sunday. There is none on other days, or for a list of more than seven entries.
  static std::optional<DateTime> GetEventFinishDate(DateTime date, const EventDays& allowedDays);
  static std::optional<DateTime> GetEventFinishDate(const EventDays& allowedDays);  // today

  // The chest that holds the reward of a rank: gold, silver, and bronze from the third on.
  static Game::MenuRewards::MenuRewardsAcquireType ChestOfRank(int rank);

  static void ChangeHasJointEventValue(KnotwellEventType eventType, bool state);
  static IBannerJoinEvent* GetBannerJoinEventForKnotwellEventType(KnotwellEventType eventType);
};

// Keeps the parsed form of a remote day list, so that a malformed list warns once and not at every check.
class CachedEventDays {
 public:
  const EventDays& Of(const std::string& text) {
    if (text != _text) _days = EventUtils::ParseDays(_text = text);
    return _days;
  }

 private:
  std::string _text;
  EventDays _days;
};
