/*
 * Fills the analytics record of a team action from the player's current team and sends it. Without
 * a team the id stays empty, unless the caller of SendTeamEvent passes one.
 */
#include "social/teams/TeamEventData.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/data/EnumWords.h"
#include "social/teams/TeamManager.h"

TeamEventData::TeamEventData(TeamEventAction action, TeamEventReason reason, TallymetricData::OptionalText detail)
    : SocialData("team", Engine::EnumName(action), Engine::EnumName(reason), std::move(detail)) {
  const auto team = TeamManager::MyPlayerTeamData();
  if (!team) return;
  TeamId = team->teamId;
  // Only a foundation and an edit carry the settings; other actions leave TeamStats unset, and its
  // note then omits it.
  const bool tellsSettings = (action == TeamEventAction::create && reason == TeamEventReason::new_team) ||
                             (action == TeamEventAction::change_status && reason == TeamEventReason::existing_team);
  if (tellsSettings)
    TeamStats = {team->teamName, team->teamDescription, team->teamLogoSpriteIndex, team->isOpen ? "open" : "closed",
                 team->minLevel};
}

void SendTeamEvent(TeamEventAction action, TeamEventReason reason, const TallymetricData::OptionalText& detail,
                   const std::string& teamId) {
  TeamEventData data(action, reason, detail);
  // Needed for a team that the player has asked to join or has just lost.
  if (!teamId.empty()) data.TeamId = teamId;
  TallymetricEventHelper::SendTeamEventData(data);
}
