#pragma once
#include "engine/text/LocalisedText.h"
#include "events/framework/BannerEvents.h"
#include "events/framework/OnlineBaseEventManager.h"
#include "events/races/BadgeRaceData.h"
#include "foundation/utils/AnswerOrder.h"
#include "meta/rewards/RewardClaim.h"

// Runs the badge race. The player joins by himself after a level, and every win earns badges, more with each win in a
// row.
class BadgeRaceEventManager : public OnlineBaseEventManager<BadgeRaceEventManager>, public IBannerLeaderboardEvent {
 public:
  static constexpr const char* ClaimId = "badge_race";

  Engine::LocalisedText badgeRaceStartedLocalizedString, bannerLeaderboardTitle;
  // The popup was opened from the level start banner, and leads back there.
  bool EventInfoPopup_ShouldOpenLevelStartPopupAfter = false, EventPopup_ShouldOpenLevelStartPopupAfter = false;

  static inline int& WinStreakCount = BadgeRaceEventSaveData::BadgeRaceEventWinStreakCount;
  static int GetBadgeAmountForWinningLevel();  // of the win that was just counted
  static int GetWinStreakMultiplier() { return MultiplierAt(WinStreakCount - 1); }
  static int GetNextWinStreakMultiplier() { return MultiplierAt(WinStreakCount); }
  static int GetPreviousWinStreakMultiplier() {
    return MultiplierAt(BadgeRaceEventSaveData::BadgeRaceEventPreviousWinStreakCount);
  }

  const ::BadgeRaceEventInformation& BadgeRaceEventInformation() const { return _badgeRaceEventInformation; }
  int GetRemainingTimeInSeconds() const;
  std::string NameOfResult() const;  // the same on all devices of the player
  int GetMyPlayerRank() const;       // a very large number if he is not in the race
  bool IsMyPlayerInTop10() const { return GetMyPlayerRank() <= 10; }
  bool IsPlayerRewarded() const;
  bool IsWaitingForResult() const;
  bool IsRaceFinishedNotRewardAndResultNotShown() const;
  // Neither a race in which the player takes part nor a result: the info popup explains the race instead.
  bool HasNothingToShow() const;
  std::vector<BadgeRaceEventUser> GetTopPlayersAndMyPlayer() const;
  // Use ClaimReward to claim the reward; these two are its steps.
  void GetReward(const Action<ClaimAnswer>& onComplete);
  void FindOutAboutReward(const Action<ClaimAnswer>& onComplete);

  KnotwellEventType EventType() const override { return KnotwellEventType::BadgeRaceEvent; }
  int UnlockLevel() const override { return BadgeRaceEventRemoteSettings::BadgeRaceEventUnlockLevel; }
  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::BadgeRaceEvent; }
  float GetEventPriority() override;
  Game::MenuRewards::MenuRewardsAcquireType GetEventMenuRewardType(int userRank) override {
    return EventUtils::ChestOfRank(userRank);
  }
  bool CanShowInMainMenu(EventButtonShowType type) override;
  bool CanPlayEarnAnimationAfterLevelFinished() override;
  bool ShouldBlockMenuRewardsUI() override;
  void OperateBeforeMenuRewardsShowing() override;
  bool WillMakeActionAfterMenuRewards() override;
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType type) override;

  bool CanShowInBannerLeaderboardPanel() override;
  void OnBannerClicked() override;
  BannerLeaderboardPanelType GetBannerLeaderboardPanelType() override {
    return BannerLeaderboardPanelType::BadgeRaceEvent;
  }
  std::vector<BannerLeaderboardPlayerData> GetPlayerDatas() override;
  std::string GetTitle() override { return bannerLeaderboardTitle; }

  void OnCreated() override;

 protected:
  float QueryToBackendIntervalSeconds() const override { return 60; }
  void FetchDataFromBackend() override { SendGetLeaderboard(false); }
  void SendScoreToBackend(int amount, const Action<bool>& onComplete) override;
  void FetchScore(const Action<std::optional<int>>& onFetched) override;
  void OnJoined() override { _hasJustJoined = true; }
  void OnLoadingCompleted() override;
  void OnLevelFinished(bool isSuccess) override;
  void GameIsClosedOrCrashedOnGameplay() override { EndWinStreak(); }

 private:
  using Status = BadgeRaceEventUserStatus;

  static int MultiplierAt(int wins);
  static void EndWinStreak();
  Status UserStatus() const { return _badgeRaceEventInformation.userStatus; }
  bool CanJoinBadgeRaceEvent() const;
  bool CanShowAutoPopup() const;
  // `onComplete` gets whether there was an answer.
  void SendGetLeaderboard(bool fireEventDataChangedForSure, const Action<bool>& onComplete = {});
  void Apply(::BadgeRaceEventInformation answer, bool fireEventDataChangedForSure);
  void BeginRace();
  void SendScore(bool isFirstScoreOfJoin);
  void ShowOwnBadges();
  void AnnounceUpdate();
  void GiveJoinReward();
  void ShowRacePopup();
  Engine::Task<> BadgeRaceEventTimerThread();

  ::BadgeRaceEventInformation _badgeRaceEventInformation;
  AnswerOrder _answers;
  int _myPlayerCachedBadgeScore = -1;  // with the badges that were not sent yet; -1: unknown
  int _countedBadges = 0;              // by the backend, as last fetched
  bool _hasJustJoined = false;         // as the answer that is being applied shows
  bool _hasFailedToJoin = false;       // at the last attempt; nobody is kept waiting for the next ones
  bool _hasJoinedBadgeRaceInThisSession = false, _joinBadgeRaceRewardIsGiven = false;
  bool _isPopupShownAfterRewardGiven = false, _hasShownAutoSuccessPopupForThisSession = false;
  Engine::Routine _eventTimer;
  BOOST_DESCRIBE_CLASS(BadgeRaceEventManager, (Component), (badgeRaceStartedLocalizedString, bannerLeaderboardTitle),
                       (), ())
};
