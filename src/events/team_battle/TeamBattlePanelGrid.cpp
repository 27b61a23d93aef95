#include "events/team_battle/TeamBattlePanelGrid.h"

#include "engine/assets/RegisterComponent.h"
#include "events/team_battle/TeamBattleEventManager.h"
#include "events/team_battle/TeamBattleEventUtils.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamManager.h"

ENGINE_COMPONENT(TeamBattlePanelGrid);

using Utils = TeamBattleEventUtils;

namespace {

// Nobody is rewarded who has not found a map.
void SetReward(RankingEntry& entry, const Game::MenuRewards::EventTypeAmount& reward) {
  if (entry.score > 0 && reward.EventRewardType != Game::EventSystem::ProgressiveEvent::EventRewardType::None)
    entry.rewards = {reward};
}

}  // namespace

void TeamBattlePanelGrid::ArrangeUI(const TeamBattleEventLocalData& data) {
  const bool isTeams = teamBattlePanelGridType == TeamBattlePanelGridType::Teams;
  rankingList->Show(isTeams ? TeamGroups(data) : MemberGroups(data));
  const TeamBattleEventManager& battle = *TeamBattleEventManager::Instance();
  const bool isOwnTeam = battle.TeamRank() > 0;  // rather than one that the player has left
  const std::size_t members = Utils::MembersOf(data, battle.HasRewardFromPreviousEvent()).size();
  aloneHint->SetActive(!isTeams && isOwnTeam && members == 1);
}

std::vector<RankingList::Group> TeamBattlePanelGrid::TeamGroups(const TeamBattleEventLocalData& data) const {
  const TeamBattleEventManager& battle = *TeamBattleEventManager::Instance();
  const bool previous = battle.HasRewardFromPreviousEvent();
  const auto team = TeamManager::MyPlayerTeamData();
  int rank = 0;
  const auto describe = [&](const Utils::Teams& teams) {
    std::vector<RankingEntry> entries;
    for (const TeamBattleEventTeam& entry : teams) {
      RankingEntry row{.userID = entry.tID, .username = entry.tN, .rank = ++rank, .score = entry.map};
      row.isPlayer = team && team->teamId == entry.tID;
      row.teamID = entry.tID;
      row.teamLogo = entry.tL;
      SetReward(row, battle.GetTeamRankRewardTypeAndCount(rank));
      entries.push_back(std::move(row));
    }
    return entries;
  };
  std::vector<RankingList::Group> groups{{describe(Utils::GetContributorTeams(data, previous))}};
  groups.push_back({describe(Utils::GetNonContributorTeams(data, previous)), nonContributorNotification});
  return groups;
}

std::vector<RankingList::Group> TeamBattlePanelGrid::MemberGroups(const TeamBattleEventLocalData& data) const {
  const TeamBattleEventManager& battle = *TeamBattleEventManager::Instance();
  const bool previous = battle.HasRewardFromPreviousEvent();
  int rank = 0;
  const auto describe = [&](const Utils::Users& users) {
    std::vector<RankingEntry> entries;
    for (const TeamBattleEventUser& user : users) {
      RankingEntry row{.userID = user.userID, .username = user.username, .rank = ++rank, .score = user.map};
      row.isPlayer = user.userID == UserUtils::UserId();
      row.lFID = user.logoFrameID;
      row.uEID = user.usernameEffectID;
      row.fbID = user.fbID;
      SetReward(row, battle.GetUserTeamRewardTypeAndCount(rank));
      entries.push_back(std::move(row));
    }
    return entries;
  };
  std::vector<RankingList::Group> groups{{describe(Utils::GetContributors(data, previous))}};
  groups.push_back({describe(Utils::GetNonContributors(data, previous)), nonContributorNotification});
  groups.push_back({describe(Utils::GetNonParticipants(data, previous)), nonParticipantNotification});
  return groups;
}
