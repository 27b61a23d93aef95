/*
 * Splits the lists of a battle into groups and finds the player's standing and the rewards in
 * them. GroupOf and MembersOf choose between the current and the previous battle, and the group
 * getters filter what these return. Nothing is sorted here, so ranks rest on the order in which
 * the lists arrive.
 */
#include "events/team_battle/TeamBattleEventUtils.h"

#include <algorithm>

#include "foundation/economy/RankRewards.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamManager.h"

using Game::Common::Utils::ParseRewardType;
using Game::MenuRewards::EventTypeAmount;
using Utils = TeamBattleEventUtils;

namespace {

// Filters by the field map of an entry, which teams and members both have. The entries are copied,
// so the result outlives the source list.
template <class T, class F>
std::vector<T> TakeMaps(const std::vector<T>& list, F matches) {
  std::vector<T> taken;
  std::ranges::copy_if(list, std::back_inserter(taken), matches, &T::map);
  return taken;
}

bool HasMaps(int map) { return map > 0; }
bool HasNoMaps(int map) { return map == 0; }
// The marker -1 sets members who do not take part apart from those with 0 maps.
bool IsAbsent(int map) { return map == -1; }

Utils::Amounts ToAmounts(const std::vector<TeamBattleEventReward>& rewards) {
  Utils::Amounts amounts;
  for (const TeamBattleEventReward& reward : rewards)
    Game::Common::Utils::AddNamedReward(amounts, reward.reward, reward.count);
  return amounts;
}

}  // namespace

// Returns a reference into data, which has to outlive it. The static empty list gives the
// reference something lasting to point to when there is no previous battle.
const Utils::Teams& Utils::GroupOf(const ATeamBattleEventData& data, bool previous) {
  static const Teams none;
  return !previous ? data.groupLeaderboard : data.prev ? data.prev->groupLeaderboard : none;
}

const Utils::Users& Utils::MembersOf(const ATeamBattleEventData& data, bool previous) {
  static const Users none;
  return !previous ? data.teamUserleaderboard : data.prev ? data.prev->teamUserleaderboard : none;
}

Utils::Users Utils::GetContributors(const ATeamBattleEventData& data, bool previous) {
  return TakeMaps(MembersOf(data, previous), HasMaps);
}
Utils::Users Utils::GetNonContributors(const ATeamBattleEventData& data, bool previous) {
  return TakeMaps(MembersOf(data, previous), HasNoMaps);
}
Utils::Users Utils::GetNonParticipants(const ATeamBattleEventData& data, bool previous) {
  return TakeMaps(MembersOf(data, previous), IsAbsent);
}
Utils::Teams Utils::GetContributorTeams(const ATeamBattleEventData& data, bool previous) {
  return TakeMaps(GroupOf(data, previous), HasMaps);
}
Utils::Teams Utils::GetNonContributorTeams(const ATeamBattleEventData& data, bool previous) {
  return TakeMaps(GroupOf(data, previous), HasNoMaps);
}

std::string Utils::MyTeamId() {
  const auto team = TeamManager::MyPlayerTeamData();
  return team ? team->teamId : "";
}

// A rank is the position in the list plus 1, so the third entry has rank 3. The lists must
// therefore arrive in ranking order. Progress is not touched here.
void Utils::FindStanding(const Teams& teams, const Users& members, TeamBattleStanding& standing) {
  const auto own = std::ranges::find(members, UserUtils::UserId(), &TeamBattleEventUser::userID);
  if (own != members.end()) {
    standing.PlayerRank = static_cast<int>(own - members.begin()) + 1;
    // Turns the marker -1 into 0 maps.
    standing.IndividualProgress = std::max(own->map, 0);
  }
  const auto team = std::ranges::find(teams, MyTeamId(), &TeamBattleEventTeam::tID);
  if (team != teams.end()) standing.TeamRank = static_cast<int>(team - teams.begin()) + 1;
}

Utils::Amounts Utils::GetTeamRewardTypeAmounts(const TeamBattleGetRewards& rewards) {
  return ToAmounts(rewards.leaderboardRewards);
}
Utils::Amounts Utils::GetUserRewardTypeAmounts(const TeamBattleGetRewards& rewards) {
  return ToAmounts(rewards.userRankRewards);
}

// Hands over only the first reward found for the rank. A rank below 1 or above the number of
// entries gets an empty result: with three entries, rank 4 has none.
EventTypeAmount Utils::RewardOfRank(const std::vector<TeamBattleEventReward>& rewards, int rank) {
  const auto found = RewardsOfRank(rewards, rank);
  if (rank < 1 || rank > std::ssize(rewards) || found.empty()) return {};
  return {ParseRewardType(found.front().reward), found.front().count};
}
