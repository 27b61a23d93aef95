#pragma once
#include <vector>

#include "events/team_battle/TeamBattleEventData.h"
#include "foundation/economy/EventTypeAmount.h"

// What an answer tells of the player and the team in one battle. Ranks count from 1; 0 means none.
struct TeamBattleStanding {
  int Progress = 0, IndividualProgress = 0;  // maps of the team and of the player
  int TeamRank = 0, PlayerRank = 0;
};

// Reads the lists of the team battle. The results keep the backend's order and are empty where a list is missing.
class TeamBattleEventUtils {
 public:
  using Amounts = std::vector<Game::MenuRewards::EventTypeAmount>;
  using Teams = std::vector<TeamBattleEventTeam>;
  using Users = std::vector<TeamBattleEventUser>;

  // Of the current battle, or of the previous one.
  static const Teams& GroupOf(const ATeamBattleEventData& data, bool previous);
  static const Users& MembersOf(const ATeamBattleEventData& data, bool previous);

  static Users GetContributors(const ATeamBattleEventData& data, bool previous);     // who have maps
  static Users GetNonContributors(const ATeamBattleEventData& data, bool previous);  // who have none yet
  static Users GetNonParticipants(const ATeamBattleEventData& data, bool previous);  // who do not take part
  static Teams GetContributorTeams(const ATeamBattleEventData& data, bool previous);
  static Teams GetNonContributorTeams(const ATeamBattleEventData& data, bool previous);

  static std::string MyTeamId();  // empty without a team
  // Keeps the earlier ranks where a list does not have the player or the team.
  static void FindStanding(const Teams& teams, const Users& members, TeamBattleStanding& standing);

  // Timed rewards carry seconds.
  static Amounts GetTeamRewardTypeAmounts(const TeamBattleGetRewards& rewards);
  static Amounts GetUserRewardTypeAmounts(const TeamBattleGetRewards& rewards);
  static Game::MenuRewards::EventTypeAmount RewardOfRank(const std::vector<TeamBattleEventReward>& rewards, int rank);
};
