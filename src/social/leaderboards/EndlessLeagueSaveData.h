/*
 * Holds what the league must remember between sessions, as static fields that the save system
 * reads through the description at the end. EndlessLeagueManager changes them as answers arrive
 * and then asks SaveManager to save, since the setters here only change memory. The points in
 * WaitingScore belong to WaitingScoreSeasonId, so the two have to be kept in step.
 */
#pragma once
#include <memory>

#include "events/framework/ScoreSender.h"
#include "sdk/core/save/MergeRule.h"
#include "sdk/core/save/SaveClasses.h"
#include "social/leaderboards/EndlessLeagueData.h"

// The player's saved state in the endless league.
struct EndlessLeagueSaveData {
  static constexpr int WfrEtaSeconds = 180;

  static inline bool _hasShownEndlessLeagueFinishPanel = false;  // the result of the finished season was shown
  static inline bool _hasJoinedEndlessLeague = false;
  static inline int _lastJoinedEndlessLeagueSeasonId = -1;
  // Stays true once set: UpdateHasJoinedEndlessLeague(false) does not touch it.
  static inline bool _isEveryJoinedEndlessLeagueInLifeTime = false;  // has joined at least once
  static inline int _wfrEtaRemainingSeconds = WfrEtaSeconds;         // countdown shown while results are awaited
  static inline int WaitingScore = 0;                                // points that the backend has not accepted yet
  static inline UnansweredPush UnansweredScore;                      // of these points
  static inline int WaitingScoreSeasonId = -1;                       // in which they were earned; -1: unknown
  // Set when a new season is joined before the result of the last one was shown. It keeps the
  // leaderboard popup due until the backend reports a reward or refuses the old board.
  static inline bool IsSeasonChangedWithNoReward = false;
  static inline bool IsEndlessLeagueMetaSceneEntered = false;
  // Shares its object with the manager's live season. A failed fetch drops only the manager's
  // pointer, so this one remains.
  static inline std::shared_ptr<EndlessLeagueData> _savedEndlessLeagueData;  // as last fetched, for playing offline

  static bool HasShownEndlessLeagueFinishPanel() { return _hasShownEndlessLeagueFinishPanel; }
  static bool HasJoinedEndlessLeague() { return _hasJoinedEndlessLeague; }
  static int LastJoinedEndlessLeagueSeasonId() { return _lastJoinedEndlessLeagueSeasonId; }
  static int WfrEtaRemainingSeconds() { return _wfrEtaRemainingSeconds; }
  static const std::shared_ptr<EndlessLeagueData>& SavedEndlessLeagueData() { return _savedEndlessLeagueData; }

  static void UpdateHasJoinedEndlessLeague(bool value) {
    _hasJoinedEndlessLeague = value;
    if (value) SetIsEveryJoinedEndlessLeagueInLifeTime();
  }
  static void UpdateHasShownEndlessLeagueFinishPanelValue(bool value) { _hasShownEndlessLeagueFinishPanel = value; }
  static void UpdateLastJoinedEndlessLeagueSeasonId(int season) { _lastJoinedEndlessLeagueSeasonId = season; }
  static void SetIsEveryJoinedEndlessLeagueInLifeTime() { _isEveryJoinedEndlessLeagueInLifeTime = true; }
  static void SetEndlessLeagueData(std::shared_ptr<EndlessLeagueData> data) {
    _savedEndlessLeagueData = std::move(data);
  }
  static void ResetWfrEtaRemainingSeconds() { _wfrEtaRemainingSeconds = WfrEtaSeconds; }
  static void DecreaseWftEtaRemainingSeconds() {
    // The countdown goes from 2 to 1 and then back to 180, so 0 is never left to be shown.
    if (--_wfrEtaRemainingSeconds <= 0) ResetWfrEtaRemainingSeconds();
  }

  // The fields are named in strings, separated by spaces, which the compiler does not check
  // against the members. Each described field stands in one rule, so a renamed or added field has
  // to be changed here as well as in the description below.
  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "_lastJoinedEndlessLeagueSeasonId"},
      {Merge::InRun,
       "_hasShownEndlessLeagueFinishPanel _hasJoinedEndlessLeague IsSeasonChangedWithNoReward "
       "IsEndlessLeagueMetaSceneEntered"},
      {Merge::Grows, "_isEveryJoinedEndlessLeagueInLifeTime"},
      {Merge::OfDevice, "WaitingScore UnansweredScore WaitingScoreSeasonId"},
      {Merge::Fetched, "_savedEndlessLeagueData _wfrEtaRemainingSeconds"}};
  BOOST_DESCRIBE_CLASS(EndlessLeagueSaveData, (),
                       (_hasShownEndlessLeagueFinishPanel, _hasJoinedEndlessLeague, _lastJoinedEndlessLeagueSeasonId,
                        _isEveryJoinedEndlessLeagueInLifeTime, _wfrEtaRemainingSeconds, WaitingScore, UnansweredScore,
                        WaitingScoreSeasonId, IsSeasonChangedWithNoReward, IsEndlessLeagueMetaSceneEntered,
                        _savedEndlessLeagueData),
                       (), ())
};
