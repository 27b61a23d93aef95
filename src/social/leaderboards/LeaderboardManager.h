#pragma once
#include <vector>

#include "engine/data/Record.h"
#include "engine/text/LocalisedText.h"
#include "events/framework/BannerEvents.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/managers/Singleton.h"
#include "foundation/signals/GameFlowSignals.h"
#include "social/leaderboards/LeaderboardBackendPlatform.h"

// Fetches the leaderboards for their screens, watches the player's rank in the world, and runs the weekly board: its
// unlocking, its end and its reward. The boards themselves are kept in LeaderboardSaveData.
class LeaderboardManager : public Singleton<LeaderboardManager>, public IBannerLeaderboardEvent {
 public:
  Engine::LocalisedText bannerLeaderboardTitle;

  static inline bool IsConnectionSuccessful = false;  // whether the last board could be fetched

  void GetLeaderboardPlayerData(LeaderboardMode mode, const Action<bool, LeaderboardPlayerData>& onComplete);
  void GetLeaderboardTeamData(LeaderboardMode mode, const Action<bool, LeaderboardTeamData>& onComplete);
  void GetLeaderboardWeeklyData(LeaderboardWeeklyType week, const Action<bool, LeaderboardWeeklyData>& onComplete);
  // The friends are kept in LeaderboardSaveData, sorted.
  void GetFriendsLeaderboardData(const Action<bool>& onComplete);
  static void SortFriends(std::vector<LeaderboardFriend>& friends);

  static bool CheckWeeklyLeaderboardUnlocked();  // also unlocks it, for good
  static bool IsWeeklyLeaderboardUnlocked();
  // Keeps the running week and starts its timer, which ends with LeaderboardWeeklyEnded.
  void StartWeek(const LeaderboardWeeklyData& week);
  // Whether the running week was over at `now`, when `week` had begun.
  static bool HasWeekEnded(DateTime now, const LeaderboardWeeklyData& week);
  static bool HasTakenPart(const LeaderboardWeeklyData& week);
  void ResetLastWeek();  // after the player has seen its result

  // The finished week against which a claim is judged.
  void SetLastWeeklyData(const LeaderboardWeeklyData& week) { _lastWeeklyData = week; }
  bool IsWeeklyUserRewardClaimable() const { return !WeeklyRewards().empty(); }
  // `title` is that of the reward popup, which opens on the home page.
  void ClaimRewards(const std::string& title, const Action<bool>& onAnswered);
  static Game::MenuRewards::MenuRewardsAcquireType GetEventMenuRewardType(int rank);

  // Asks for the player's name when the leaderboards page is next opened.
  void RequestUsernamePopup() { _usernameRequested = true; }
  bool UsernameRequested() const { return _usernameRequested; }

  // For the banner of the level start popup: the best five friends, the last of them the player unless he is higher up.
  bool CanShowInBannerLeaderboardPanel() override;
  void OnBannerClicked() override;
  BannerLeaderboardPanelType GetBannerLeaderboardPanelType() override {
    return BannerLeaderboardPanelType::FacebookFriends;
  }
  std::vector<BannerLeaderboardPlayerData> GetPlayerDatas() override;
  std::string GetTitle() override { return bannerLeaderboardTitle.Text(); }

  void OnCreated() override;
  void OnDestroyed() override;
  void OnPaused(bool isPaused) override {
    if (!isPaused) StartWeeklyEndTimer();  // it stood still in the background
  }

 private:
  void StartWeeklyEndTimer();
  void OnLevelChanged();
  void FetchPlayerRank();
  void OnPlayerRankFetched(bool isRanked, int rank);
  static void ChangeConnectionStatus(bool isSuccessful);
  template <class Data>
  Action<bool, Data> NoteConnection(const Action<bool, Data>& onComplete);
  int WeeklyRank() const;  // of the player in the finished week; 0: none
  std::vector<Game::MenuRewards::EventTypeAmount> WeeklyRewards() const;

  std::optional<LeaderboardWeeklyData> _lastWeeklyData;
  bool _usernameRequested = false, _isWatchingRank = true;
  int _weeklyEndTimer = 0;
  Engine::Cancellation _destroyCancellation;
  BOOST_DESCRIBE_CLASS(LeaderboardManager, (Component), (bannerLeaderboardTitle), (), ())
};
