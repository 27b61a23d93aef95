#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "player/PlayerObserver.h"
#include "social/leaderboards/EndlessLeagueManager.h"

namespace {

// Counts the player's wins for the endless league.
const class LeaguePlayerObserver : PlayerObserver {
  bool IsInEndlessLeague() const override { return EndlessLeagueManager::IsInEndlessLeague(); }

  void OnLevelWon(bool isInEndlessLeague) const override {
    if (isInEndlessLeague) {
      const Ref<LevelManager>& levels = LevelManager::Instance();
      const Ref<Level> level = levels ? levels->CurrentLevel() : nullptr;
      TallymetricEventHelper::SendEndlessLeagueLogEvent(level ? level->id : "", 1, EndlessLeagueManager::GetMyScore(),
                                                        EndlessLeagueManager::GetMyRank());
      TallymetricEventHelper::UpdateUserDataEndlessLeagueInfo();
    }
    EndlessLeagueManager::SendScore();
  }

  void OnEndlessLevelIndexReset() const override {
    if (const Ref<LevelManager>& levels = LevelManager::Instance()) levels->PrepareEndlessLeagueLevels();
  }
} leaguePlayerObserver;

}  // namespace
