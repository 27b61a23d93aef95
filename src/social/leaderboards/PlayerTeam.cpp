/*
 * Copies the player's team for display and brings its score up to date with the player's own
 * progress.
 */
#include "social/leaderboards/PlayerTeam.h"

#include "foundation/economy/CappedSum.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/teams/TeamManager.h"

PlayerTeam GetPlayerTeam() {
  const std::shared_ptr<TeamData> team = TeamManager::MyPlayerTeamData();
  if (!team) return {};
  PlayerTeam shown{team->teamId,   team->teamName,    team->teamLogoSpriteIndex,
                   team->capacity, team->maxCapacity, team->teamScore};
  // The score holds the player's part as of the last reading.
  if (const std::shared_ptr<TeamPlayerData> counted = team->GetMyTeamPlayerData()) {
    // A counted level of 0 is skipped, or the player's whole level would be added. A score of 500
    // counted at level 40 shows as 503 at level 43.
    if (counted->level != 0)
      shown.score = CappedSum(shown.score, std::int64_t{GlobalSaveData::Level()} - counted->level);
    if (counted->endlessLeagueScore != 0)
      shown.score =
          CappedSum(shown.score, std::int64_t{EndlessLeagueManager::GetMyScore()} - counted->endlessLeagueScore);
  }
  return shown;
}
