/*
 * Turns the data of a team battle into the rows of one ranking. ArrangeUI picks the teams or the
 * members by the type of the grid, and both ways build their groups with DescribeRows, which adds
 * rank, score and reward to what DescribeTeam or DescribeMember tells. The manager decides which
 * battle is meant and which reward belongs to a rank.
 */
#include "events/team_battle/TeamBattlePanelGrid.h"

#include "engine/assets/RegisterComponent.h"
#include "events/team_battle/TeamBattleEventManager.h"
#include "events/team_battle/TeamBattleEventUtils.h"
#include "sdk/core/util/UserUtils.h"

ENGINE_COMPONENT(TeamBattlePanelGrid);

using Utils = TeamBattleEventUtils;

namespace {

using Game::MenuRewards::EventTypeAmount;

// Describes the rows of one ranking, whose ranks go on from group to group.
template <class Entry>
auto DescribeRows(RankingEntry (*describe)(const Entry&),
                  EventTypeAmount (TeamBattleEventManager::*rewardOfRank)(int) const) {
  // The counter lives in the lambda and survives between calls, hence mutable. After three entries
  // in the first group, the second group starts at rank 4. Call the same object once for each
  // group, in the order of display; a copy would count on its own.
  return [describe, rewardOfRank, rank = 0](const std::vector<Entry>& entries) mutable {
    std::vector<RankingEntry> rows;
    for (const Entry& entry : entries) {
      RankingEntry& row = rows.emplace_back(describe(entry));
      row.rank = ++rank;
      row.score = entry.map;
      const EventTypeAmount reward = (*TeamBattleEventManager::Instance().*rewardOfRank)(rank);
      // Nobody is rewarded who has not found a map.
      if (row.score > 0 && reward.EventRewardType != Game::EventSystem::ProgressiveEvent::EventRewardType::None)
        row.rewards = {reward};
    }
    return rows;
  };
}

// The team's ID also serves as the userID of the row, since the row stands for a team and not for
// a person.
RankingEntry DescribeTeam(const TeamBattleEventTeam& team) {
  return {.userID = team.tID,
          .username = team.tN,
          .isPlayer = Utils::MyTeamId() == team.tID,
          .teamID = team.tID,
          .teamLogo = team.tL};
}

RankingEntry DescribeMember(const TeamBattleEventUser& user) {
  return {.userID = user.userID,
          .username = user.username,
          .isPlayer = user.userID == UserUtils::UserId(),
          .lFID = user.logoFrameID,
          .uEID = user.usernameEffectID,
          .fbID = user.fbID};
}

}  // namespace

void TeamBattlePanelGrid::ArrangeUI(const TeamBattleEventLocalData& data) {
  const bool isTeams = teamBattlePanelGridType == TeamBattlePanelGridType::Teams;
  rankingList->Show(isTeams ? TeamGroups(data) : MemberGroups(data));
  const TeamBattleEventManager& battle = *TeamBattleEventManager::Instance();
  const bool isOwnTeam = battle.TeamRank() > 0;  // rather than one that the player has left
  // Counts the members of the battle that is on display, which is the previous one while its
  // reward waits.
  const std::size_t members = Utils::MembersOf(data, battle.HasRewardFromPreviousEvent()).size();
  aloneHint->SetActive(!isTeams && isOwnTeam && members == 1);
}

std::vector<RankingList::Group> TeamBattlePanelGrid::TeamGroups(const TeamBattleEventLocalData& data) const {
  const bool previous = TeamBattleEventManager::Instance()->HasRewardFromPreviousEvent();
  // The groups are described in separate steps because the ranks depend on the order of the calls.
  // The teams with maps come first and have no notice above them.
  auto describe = DescribeRows(&DescribeTeam, &TeamBattleEventManager::GetTeamRankRewardTypeAndCount);
  std::vector<RankingList::Group> groups{{describe(Utils::GetContributorTeams(data, previous))}};
  groups.push_back({describe(Utils::GetNonContributorTeams(data, previous)), nonContributorNotification});
  return groups;
}

std::vector<RankingList::Group> TeamBattlePanelGrid::MemberGroups(const TeamBattleEventLocalData& data) const {
  const bool previous = TeamBattleEventManager::Instance()->HasRewardFromPreviousEvent();
  auto describe = DescribeRows(&DescribeMember, &TeamBattleEventManager::GetUserTeamRewardTypeAndCount);
  std::vector<RankingList::Group> groups{{describe(Utils::GetContributors(data, previous))}};
  groups.push_back({describe(Utils::GetNonContributors(data, previous)), nonContributorNotification});
  // The ranks run on into this group, but its members get no reward, because their map is -1 and a
  // reward needs a score above 0.
  groups.push_back({describe(Utils::GetNonParticipants(data, previous)), nonParticipantNotification});
  return groups;
}
