#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "player/PlayerObserver.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/MarketingSDK.h"
#include "social/leaderboards/EndlessLeagueManager.h"

namespace {

void JoinLeague(bool /*isSynced*/) { EndlessLeagueManager::FetchLeaderboardData(8); }

// Counts the player's wins for the endless league.
const class LeaguePlayerObserver : PlayerObserver {
  bool IsInEndlessLeague() const override { return EndlessLeagueManager::IsInEndlessLeague(); }

  void OnLevelWon(bool isInEndlessLeague) const override {
    const Ref<LevelManager>& levels = LevelManager::Instance();
    if (isInEndlessLeague) {
      // The level stays the same, but the weekly board counts the round.
      MarketingSDK::BackendServiceManager().SyncData("leagueRounds", "none", "", 1, 1, true);
      const Ref<Level> level = levels ? levels->CurrentLevel() : nullptr;
      TallymetricEventHelper::SendEndlessLeagueLogEvent(level ? level->id : "", 1, EndlessLeagueManager::GetMyScore(),
                                                        EndlessLeagueManager::GetMyRank());
      TallymetricEventHelper::UpdateUserDataEndlessLeagueInfo();
    } else if (levels && levels->IsFinishedNormalLevels()) {
      // The backend lets the player in as soon as it knows the new level, which is sent before this question.
      MarketingSDK::BackendServiceManager().GetUserDataRequestWithAllKeys(&JoinLeague);
    }
    EndlessLeagueManager::SendScore();
  }

  void OnEndlessLevelIndexReset() const override {
    const Ref<LevelManager>& levels = LevelManager::Instance();
    if (!levels) return;
    levels->PrepareEndlessLeagueLevels();
    levels->CreateLevel();  // the play button shows how hard the first round is
  }
} leaguePlayerObserver;

}  // namespace
