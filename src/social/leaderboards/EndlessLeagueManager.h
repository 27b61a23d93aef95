#pragma once
#include <memory>
#include <vector>

#include "engine/base/Action.h"
#include "foundation/managers/Singleton.h"
#include "foundation/utils/AnswerOrder.h"
#include "meta/rewards/RewardClaim.h"
#include "social/leaderboards/EndlessLeagueSaveData.h"

// The client of the endless league, for players who have finished every level: it fetches the season, sends the points
// of won levels, waits for the results and claims the reward.
class EndlessLeagueManager : public Singleton<EndlessLeagueManager> {
 public:
  EndlessLeagueManager();
  static constexpr const char* ClaimId = "endless_league";

  static void Initialize();  // once the game has loaded

  // Fetches the season, and then calls `onComplete` whether that worked or not.
  static void FetchLeaderboardData(int timeoutSeconds, const Engine::Action<>& onComplete = {});
  static void SendScore();  // counts the level that was just won
  // Fetches the final board of the season before.
  static void SendGetPrevLeaderboard(const Engine::Action<>& completedCallback = {});
  // Use ClaimReward to claim the reward; these two are its steps.
  static void GetReward(const Engine::Action<ClaimAnswer>& responseCallBack);
  static void FindOutAboutReward(const Engine::Action<ClaimAnswer>& onComplete);

  static bool IsInEndlessLeague() { return EndlessLeagueSaveData::HasJoinedEndlessLeague(); }
  // The current season: as last fetched, or for a player in the league also as saved. Otherwise null.
  static std::shared_ptr<const EndlessLeagueData> GetEndlessLeagueData();
  static const std::shared_ptr<const EndlessLeaguePrevLeaderboardData>& GetPreviousEndlessLeagueData() {
    return _cachedPreviousEndlessLeagueLeaderboardData;
  }
  static std::chrono::microseconds GetRemainingTime();  // until the season ends; 0 without a season
  static std::vector<EndlessLeaguePlayerData> GetLatestEndlessLeaguePlayerDatas();  // best first
  static std::vector<EndlessLeagueRewardData> GetLatestRewardDatas();
  static int GetMyScore();
  static int GetMyRank();
  static Game::MenuRewards::EventTypeAmount GetMyReward();  // of the season that has just ended

  static bool IsWaitingForResults();
  static bool IsLeagueFinishedAndRewarded();
  static bool IsLeagueFinishedAndNotRewarded();
  static bool IsLeagueFinishedButOffline();
  static bool ShouldForceShowEndlessLeagueLeaderboardPopup();
  // The season is over, but the backend has not counted yet, or its answer or the final board could not be fetched.
  static bool IsResultMissing();
  static bool IsEndlessDataResponseEverRetrievedOrEnoughTimePassed();
  static void EnsureFirstFetch();  // a start without a network leaves it out

  static inline bool ShouldDisplayEndlessUI = false;  // whether the menus show the league's look
  static void MetaSceneEntered();
  static void LogCachedEndlessLeagueData() {}

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  static constexpr float FetchInterval = 60;  // seconds between fetches while the results are awaited

  static void ApplyLeague(const EndlessLeagueData& answer);
  static bool ShowDisplayPurpleUI();
  static void SetEndlessUIDisplay();
  static void ResetStaticVariables();
  static int CountedScore();  // of the player, as last fetched
  void SendScoreQuery(int score, const Engine::Action<bool>& onComplete);
  void FetchInNextFrame();

  static inline std::shared_ptr<EndlessLeagueData> _endlessLeagueData;  // null after a failed fetch
  static inline std::shared_ptr<const EndlessLeaguePrevLeaderboardData> _cachedPreviousEndlessLeagueLeaderboardData;
  static inline bool _isFirstFetchCallDone = false, _isEndlessDataResponseEverRetrieved = false;
  static inline AnswerOrder _answers;
  static inline Engine::DateTime _firstFetchCallDateTime = {};
  static inline int _latestPlayerRank = 1;

  ScoreSender _scoreSender;
  bool _isEndlessLeagueStarted = false;
  float _fetchRequestTimer = 0;
  BOOST_DESCRIBE_CLASS(EndlessLeagueManager, (Component), (), (), ())
};
