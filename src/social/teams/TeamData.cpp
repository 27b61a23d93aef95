/*
 * Answers questions about a team from its list of players, which also holds those who wait and
 * those who were banned. The questions about the player of this device go through FindPlayer with
 * the id from UserUtils, and are answered with false if the list lacks that id.
 */
#include "social/teams/TeamData.h"

#include <algorithm>

#include "sdk/core/util/UserUtils.h"

bool TeamPlayerData::IsMyPlayer() const { return playerId == UserUtils::UserId(); }

std::shared_ptr<TeamPlayerData> TeamData::FindPlayer(const std::string& playerId) const {
  const auto found = std::ranges::find(teamPlayerDatas, playerId, &TeamPlayerData::playerId);
  return found == teamPlayerDatas.end() ? nullptr : *found;
}

std::shared_ptr<TeamPlayerData> TeamData::GetMyTeamPlayerData() const { return FindPlayer(UserUtils::UserId()); }

bool TeamData::IsMyUserAwaitingInThisTeam() const {
  const auto player = GetMyTeamPlayerData();
  return player && player->TeamPlayerStatus == TeamPlayerStatus::Awaiting;
}

bool TeamData::HasRemovedMyUser() const {
  const auto player = GetMyTeamPlayerData();
  return player && player->TeamPlayerStatus == TeamPlayerStatus::Banned;
}

// With a capacity of 3, two co-leaders give false and three give true.
bool TeamData::IsMaxCoLeaderReached(int coLeaderCapacity) const {
  return std::ranges::count(teamPlayerDatas, TeamPlayerRole::CoLeader, &TeamPlayerData::playerRole) >= coLeaderCapacity;
}
