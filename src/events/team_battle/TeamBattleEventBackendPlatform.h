#pragma once
#include "engine/base/Event.h"
#include "events/team_battle/TeamBattleEventData.h"

// Sends the backend's operations for the team battle. Every callback comes once, in a later frame.
class TeamBattleEventBackendPlatform {
 public:
  static constexpr int NoTeam = 1045, TooFewMembers = 1076;  // status codes

  // The answer also comes with a failure, and then has the reason in its status code.
  static void GetTeamBattleEventLeaderboard(const Engine::Action<bool, TeamBattleEventData>& onComplete);
  static void SetTeamBattleEventSetMap(int map, const Engine::Action<bool, TeamBattleSetMap>& onComplete);
  static void GetTeamBattleEventGetRewards(const Engine::Action<bool, TeamBattleGetRewards>& onComplete, bool prev);
};
