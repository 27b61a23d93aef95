/*
 * Extends the SDK's event record with a start date, a group and a list of winners; the constructor
 * forwards its first nine values to the base and moves the rest into its own members.
 */
#pragma once
#include "sdk/core/analytics/records/PlayRecords.h"

namespace TallymetricHelper {

using namespace TallymetricData;

// The game's event for progress in a live event.
struct KnotwellEventData : EventData {
  // The ids, the counts and the date are all 64-bit integers, so swapped arguments compile without
  // an error.
  KnotwellEventData(std::int64_t eventId, std::string eventType, std::int64_t joinCount, std::string joinType,
                    std::int64_t missionId, std::string missionStatus, OptionalText missionType,
                    std::int64_t totalMissions, std::int64_t claimedMissions, std::int64_t eventStartDate,
                    OptionalText eventGroupId, std::optional<std::vector<std::string>> winnerUsers)
      : EventData(eventId, std::move(eventType), joinCount, std::move(joinType), missionId, std::move(missionStatus),
                  std::move(missionType), totalMissions, claimedMissions),
        event_start_date(eventStartDate),
        event_group_id(std::move(eventGroupId)),
        winner_users(std::move(winnerUsers)) {}

  std::int64_t event_start_date;  // Unix seconds; 0 when unknown
  OptionalText event_group_id;
  std::optional<std::vector<std::string>> winner_users;

  // The start date has no note here, so an unknown one is not omitted but stays in the record as
  // 0.
  static constexpr Note Notes[] = {{"event_group_id", OmitIfNull}, {"winner_users", OmitIfNull}};
  ANALYTICS_RECORD(KnotwellEventData, (EventData), (event_start_date, event_group_id, winner_users))
};

}  // namespace TallymetricHelper
