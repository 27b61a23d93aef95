#pragma once
#include "engine/base/Action.h"
#include "events/team_progressive/TeamProgressiveEventData.h"

// The backend's operations for the team's progressive event. Every callback comes once, in a later frame.
class TeamProgressiveEventBackendPlatform {
 public:
  using Message = Game::Common::BackendStatusMessage;
  static constexpr int NoTeam = 1045;  // status code: the player is in no team

  // After a failure the answer is passed on for its status code.
  static void GetTeamProgressiveEventLeaderboard(
      const Engine::Action<bool, TeamProgressiveEventLeaderboard>& onComplete);
  // Adds pins to those of the player.
  static void SetTeamProgressiveEventSetPin(int pin,
                                            const Engine::Action<bool, TeamProgressiveEventSetPin>& onComplete);
  // The status code of a claim stays -1 when there was no answer, so that it may have been accepted.
  static void GetTeamProgressiveEventGetReward(const Engine::Action<bool, Message>& onComplete, bool prev);
  static void GetTeamProgressiveEventGetChest(int chest, const Engine::Action<bool, Message>& onComplete, bool prev);
};
