/*
 * Carries the numbers of a team battle to analytics. The reason goes to the base record, while the
 * team and its figures are fields whose sent names stand in Notes.
 */
#pragma once
#include "sdk/core/analytics/records/PlayRecords.h"

// The analytics event of the player's part in a team battle: "enter", "claim" or "finish".
struct TeamBattleSocialEvent : TallymetricData::SocialData {
  explicit TeamBattleSocialEvent(std::string reason) : SocialData("team", "team_battle", std::move(reason), {}) {}

  std::string TeamId;
  // An empty optional is left out of the event, whereas a 0 is a value and is sent.
  std::optional<int> TeamRanking, PersonalRanking, TeamMapCount, PersonalMapCount, TeamPersonalCount;

  // The first name has to match the field, the second is the key that is sent.
  static constexpr Engine::Note Notes[] = {{"TeamId", "team_id", Engine::Required},
                                           {"TeamRanking", "team_ranking", Engine::OmitIfNull},
                                           {"PersonalRanking", "personal_ranking", Engine::OmitIfNull},
                                           {"TeamMapCount", "team_map_count", Engine::OmitIfNull},
                                           {"PersonalMapCount", "personal_map_count", Engine::OmitIfNull},
                                           {"TeamPersonalCount", "team_personal_count", Engine::OmitIfNull}};
  ANALYTICS_RECORD(TeamBattleSocialEvent, (TallymetricData::SocialData),
                   (TeamId, TeamRanking, PersonalRanking, TeamMapCount, PersonalMapCount, TeamPersonalCount))
};
