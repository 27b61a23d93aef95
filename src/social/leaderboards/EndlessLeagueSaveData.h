#pragma once
#include <memory>

#include "social/leaderboards/EndlessLeagueData.h"

// The player's saved state in the endless league.
// STAND-IN: the player never joins the league, and nothing is saved.
struct EndlessLeagueSaveData {
  static inline bool _hasJoinedEndlessLeague = false;
  static inline bool IsEndlessLeagueMetaSceneEntered = false;
  static inline std::shared_ptr<EndlessLeagueData> _savedEndlessLeagueData;

  static bool HasJoinedEndlessLeague() { return _hasJoinedEndlessLeague; }
  static const std::shared_ptr<EndlessLeagueData>& SavedEndlessLeagueData() { return _savedEndlessLeagueData; }
};
