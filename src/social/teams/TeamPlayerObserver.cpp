/*
 * Each level that the player reaches makes the team manager check for the unlock.
 */
#include "player/PlayerObserver.h"
#include "social/teams/TeamManager.h"

namespace {

const class TeamPlayerObserver : PlayerObserver {
  void OnLevelReached() const override { TeamManager::CheckForUnlock(); }
} teamPlayerObserver;

}  // namespace
