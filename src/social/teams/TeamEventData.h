#pragma once
#include "foundation/enums/AnalyticsWords.h"
#include "sdk/core/analytics/records/PlayRecords.h"

using Game::Team::Data::TeamEventAction;
using Game::Team::Data::TeamEventReason;

// A team's settings, which accompany its creation and changes.
struct TeamStatsData {
  std::string TeamName, TeamDescription, TeamLogo, TeamType;
  int RequiredLevel = 0;

  static constexpr Engine::Note Notes[] = {
      {"TeamName", "team_name", Engine::Required, TallymetricData::TextLength<0, 50>},
      {"TeamDescription", "team_description", Engine::Required, TallymetricData::TextLength<0, 150>},
      {"TeamLogo", "team_logo", Engine::Required, TallymetricData::TextLength<0, 50>},
      {"TeamType", "team_type", Engine::Required, TallymetricData::TextLength<0, 50>},
      {"RequiredLevel", "required_level", Engine::Required}};
  BOOST_DESCRIBE_CLASS(TeamStatsData, (), (TeamName, TeamDescription, TeamLogo, TeamType, RequiredLevel), (), ())
};

// The analytics event of a team action. It names the player's team unless the caller sets another one.
struct TeamEventData : TallymetricData::SocialData {
  TeamEventData(TeamEventAction action, TeamEventReason reason, TallymetricData::OptionalText detail = {});

  std::string TeamId;
  std::optional<TeamStatsData> TeamStats;
  TallymetricData::OptionalText ReasonId;

  static constexpr Engine::Note Notes[] = {{"TeamId", "team_id", Engine::Required},
                                           {"TeamStats", "team_stats", Engine::OmitIfNull},
                                           {"ReasonId", "reason_id", Engine::OmitIfNull}};
  ANALYTICS_RECORD(TeamEventData, (TallymetricData::SocialData), (TeamId, TeamStats, ReasonId))
};

// An empty team id stands for the player's team.
void SendTeamEvent(TeamEventAction action, TeamEventReason reason, const TallymetricData::OptionalText& detail = {},
                   const std::string& teamId = {});
