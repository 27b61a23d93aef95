#pragma once
#include <optional>
#include <string>

#include "social/leaderboards/EndlessLeagueData.h"

// Decides what a request to start the next level leads to. The first rule that applies gives the outcome.
struct LevelStartGate {
  enum class Outcome {
    WaitForLeagueData,
    LeagueLeaderboard,
    CompleteScenesFirst,
    EnterLeague,
    InternetNeeded,
    FetchLeague,
    UnreadableVersion,
    UpdateNeeded,
    WaitForResults,
    LeagueError,
    RecoverLeague,
    StartPopup,
  };

  bool HasFinishedNormalLevels = false, IsOnline = false, HasLeagueAnswered = false;
  bool MustShowLeaderboard = false, MustCompleteScenes = false;
  bool HasJoinedLeague = false, HasEnteredLeagueScene = false, IsLeagueFinishedButOffline = false;
  bool IsInLeague = false, HasTriedRecovery = false;
  std::optional<EndlessLeagueData> League;
  std::string AppVersion;
  int LevelCount = 0, PlayerLevel = 0;

  Outcome Decide() const;
};

// Whether the hint window is due before this level, by the remote config alone.
bool IsHintLevel(int level);
