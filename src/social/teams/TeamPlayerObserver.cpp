#include "events/team_battle/TeamBattleEventManager.h"
#include "player/PlayerObserver.h"
#include "social/teams/TeamManager.h"

namespace {

// Unlocks teams and team battles when the player reaches their level.
const class TeamPlayerObserver : PlayerObserver {
  void OnLevelReached() const override { TeamManager::CheckForUnlock(); }
  void OnLevelSetForDebug() const override { TeamBattleEventManager::CheckUnlock(); }
} teamPlayerObserver;

}  // namespace
