#pragma once
#include "engine/base/Action.h"
#include "social/leaderboards/EndlessLeagueSaveData.h"

// Manages the endless league, for players who have finished every level.
class EndlessLeagueManager {
 public:
  static void Initialize() {}
  static bool IsInEndlessLeague() { return EndlessLeagueSaveData::HasJoinedEndlessLeague(); }
  // The current season's data; null if it is unknown or the player is not in the league.
  static std::shared_ptr<const EndlessLeagueData> GetEndlessLeagueData() {
    return IsInEndlessLeague() ? EndlessLeagueSaveData::SavedEndlessLeagueData() : nullptr;
  }
  static void SendScore() {}
  static int GetMyScore() { return 0; }
  static int GetMyRank() { return 1; }

  // STAND-IN: the league is never fetched, so it never ends.
  static inline bool ShouldDisplayEndlessUI = false;
  static void FetchLeaderboardData(int /*timeoutSeconds*/, const Engine::Action<>& onComplete = {}) { onComplete(); }
  static void MetaSceneEntered() { EndlessLeagueSaveData::IsEndlessLeagueMetaSceneEntered = true; }
  static void LogCachedEndlessLeagueData() {}
  static bool IsEndlessDataResponseEverRetrievedOrEnoughTimePassed() { return true; }
  static bool IsWaitingForResults() { return false; }
  static bool IsLeagueFinishedButOffline() { return false; }
  static bool ShouldForceShowEndlessLeagueLeaderboardPopup() { return false; }
};
