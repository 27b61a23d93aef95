/*
 * Builds two analytics records for the season pass by extending the general event records. Both
 * constructors hand their base the same event id and type, so a caller supplies just what varies.
 * Both also carry an optional backend id, which is marked to be left out when it is null.
 */
#pragma once
#include "sdk/core/analytics/records/PlayRecords.h"

namespace TallymetricHelper {

using namespace TallymetricData;

constexpr std::int64_t JourneyPassEventId = 9999;
constexpr const char* JourneyPassEventType = "journey_pass";

// The player can take part in a new season.
struct JourneyPassEventEventJoinData : EventJoinData {
  explicit JourneyPassEventEventJoinData(OptionalText backendEventId)
      : EventJoinData(JourneyPassEventId, "click", JourneyPassEventType), backend_event_id(std::move(backendEventId)) {}

  OptionalText backend_event_id;

  // The note finds its field by this text, so renaming the member means changing the text here and
  // in the list below.
  static constexpr Engine::Note Notes[] = {{"backend_event_id", OmitIfNull}};
  ANALYTICS_RECORD(JourneyPassEventEventJoinData, (EventJoinData), (backend_event_id))
};

// Progress in a season.
struct JourneyPassEventEventData : EventData {
  JourneyPassEventEventData(std::string joinType, std::int64_t missionId, std::string missionStatus,
                            std::int64_t totalMissions, std::int64_t claimedMissions, OptionalText backendEventId)
      : EventData(JourneyPassEventId, JourneyPassEventType, 1, std::move(joinType), missionId, std::move(missionStatus),
                  "level", totalMissions, claimedMissions),
        backend_event_id(std::move(backendEventId)) {}

  OptionalText backend_event_id;

  static constexpr Engine::Note Notes[] = {{"backend_event_id", OmitIfNull}};
  ANALYTICS_RECORD(JourneyPassEventEventData, (EventData), (backend_event_id))
};

}  // namespace TallymetricHelper
