#pragma once
#include "engine/data/Record.h"
#include "engine/frame/Time.h"
#include "sdk/core/save/MergeRule.h"
#include "sdk/core/save/SavedApart.h"
#include "social/leaderboards/LeaderboardData.h"

// What the leaderboards keep: the boards as last fetched, the ranks last shown, and the running week.
struct LeaderboardSaveData {
  static inline int _lastSelectedLeaderboardIndex = 0, _lastSelectedLeaderboardModeIndex = 0;
  // Ranks count from 1; 0 means never ranked.
  static inline int _playerLastWorldRank = 0, _playerLastLocalRank = 0;
  static inline int _playerTeamLastWorldRank = 0, _playerTeamLastLocalRank = 0;

  static inline Engine::DateTime _lastWeeklyEndDate = {};  // by the device's local clock; the default means none
  static inline int _lastWeeklyEventId = 0;                // the week that is running
  static inline bool _weeklyLeaderboardUnlocked = false;

  static inline std::vector<LeaderboardTeam> globalLeaderboardTeams, regionalLeaderboardTeams;
  static inline std::vector<LeaderboardPlayer> globalLeaderboardPlayers, regionalLeaderboardPlayers;
  static inline std::vector<LeaderboardFriend> leaderboardFriends;
  static inline ::LeaderboardWeeklyData LeaderboardWeeklyData;  // the running week
  static inline int PlayerLastSavedWeeklyScore = 0;             // as last received, plus 1 for each level won since

  // Whether the four boards of players and teams can be shown without a connection.
  static bool HasAllBoards() {
    return !globalLeaderboardTeams.empty() && !regionalLeaderboardTeams.empty() && !globalLeaderboardPlayers.empty() &&
           !regionalLeaderboardPlayers.empty();
  }

  static constexpr Engine::Note Notes[] = {{"globalLeaderboardTeams", Engine::Local | SavedApart},
                                           {"regionalLeaderboardTeams", Engine::Local | SavedApart},
                                           {"globalLeaderboardPlayers", Engine::Local | SavedApart},
                                           {"regionalLeaderboardPlayers", Engine::Local | SavedApart},
                                           {"leaderboardFriends", Engine::Local},
                                           {"LeaderboardWeeklyData", Engine::Local}};
  static constexpr MergeRule Merging[] = {
      {Merge::Grows, "_weeklyLeaderboardUnlocked"},
      {Merge::Fetched,
       "_lastWeeklyEventId _lastWeeklyEndDate PlayerLastSavedWeeklyScore _playerLastWorldRank "
       "_playerLastLocalRank _playerTeamLastWorldRank _playerTeamLastLocalRank"},
      {Merge::OfDevice, "_lastSelectedLeaderboardIndex _lastSelectedLeaderboardModeIndex"}};
  BOOST_DESCRIBE_CLASS(LeaderboardSaveData, (),
                       (_lastSelectedLeaderboardIndex, _lastSelectedLeaderboardModeIndex, _playerLastWorldRank,
                        _playerLastLocalRank, _playerTeamLastWorldRank, _playerTeamLastLocalRank, _lastWeeklyEndDate,
                        _lastWeeklyEventId, _weeklyLeaderboardUnlocked, globalLeaderboardTeams,
                        regionalLeaderboardTeams, globalLeaderboardPlayers, regionalLeaderboardPlayers,
                        leaderboardFriends, LeaderboardWeeklyData, PlayerLastSavedWeeklyScore),
                       (), ())
};
