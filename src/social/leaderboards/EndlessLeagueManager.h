#pragma once
#include "social/leaderboards/EndlessLeagueSaveData.h"

// The league for those who have played every level.
class EndlessLeagueManager {
 public:
  static void Initialize() {}
  static void ResetStaticVariables() {}
  static bool IsInEndlessLeague() { return EndlessLeagueSaveData::HasJoinedEndlessLeague(); }
  // Of the present season; empty when nobody knows it.
  static std::shared_ptr<const EndlessLeagueData> GetEndlessLeagueData() {
    return IsInEndlessLeague() ? EndlessLeagueSaveData::SavedEndlessLeagueData() : nullptr;
  }
  static void SendScore() {}
  static int GetMyScore() { return 0; }
  static int GetMyRank() { return 1; }
};
