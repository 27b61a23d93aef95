#pragma once
#include "events/races/ARaceEventManager.h"
#include "events/races/StreakVoyageData.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "ui/menu/pager/MainMenuScrollController.h"

// The names that ARaceEventManager needs for the streak voyage.
struct StreakVoyage {
  using Information = StreakVoyageEventInformation;
  using SaveData = StreakVoyageSaveData;
  using InfoPopupType = WinstreakEventInfoPopupType;

  using JoinRequested = WinstreakJoinRequested;
  using UserStateChanged = WinstreakUserStateChanged;
  using UserScoreChanged = WinstreakUserScoreChanged;
  using DataUpdated = WinstreakEventDataUpdated;
  using Timer = WinstreakEventTimer;
  using ShowPopup = RequestShowWinstreakEventPopup;
  using ShowInfoPopup = RequestShowWinstreakEventInfoPopup;
  using ShowTutorial = RequestShowWinstreakEventTutorialPopup;

  static constexpr const char* Field = "winStreakAction";
  static constexpr const char* Query =
      "mutation winStreakAction($action: String!, $score: Int) { winStreakAction(action: $action, score : $score) }";
  static constexpr const char* FetchReason = "winstreakFetchLeaderboard";
  static constexpr const char* JoinReason = "winstreakTryJoin";
  static constexpr const char* SendReason = "sendScoreForWinStreak";
  static constexpr const char* NoGroupError = "Group id is null at Win streak start event. Response: ";
  static constexpr const char* GroupSizeError = "Invalid player count at win streak event response. ";
  static constexpr const char* ClaimReason = MainMenuScrollBlockReasons::WinstreakEventCollectButton;
  static constexpr const char* ClaimSource = "streak_voyage";
  static constexpr const char* PopupScreen = GameScreenNames::StreakVoyagePopup;
  static constexpr const char* InfoPopupScreen = GameScreenNames::StreakVoyageInfoPopup;
  static constexpr const char* MenuClick = ClickButtonNames::StreakVoyage;
  static constexpr const char* ForeshadowClick = ClickButtonNames::StreakVoyageForeshadow;
  static constexpr const char* JoinClick = ClickButtonNames::StreakVoyageJoin;
  static constexpr const char* LeaderboardClick = ClickButtonNames::StreakVoyageLeaderboard;
  static constexpr DiffReason RewardReason = DiffReason::winstreak_event;
  static constexpr DiffReasonAction RewardAction = DiffReasonAction::winstreak_event_earn;
  static constexpr int EventId = 9998;
  static constexpr GameEventType AnalyticsType = GameEventType::winstreak_event;

  static std::string TeamLogo() { return {}; }
  static bool IsActive() { return StreakVoyageRemoteSettings::StreakVoyageEventActive; }
  static int UnlockLevel() { return StreakVoyageRemoteSettings::StreakVoyageEventLevel; }
  static int AutoPopType() { return EventSystemRemoteConfigs::StreakVoyageAutoPopType; }
  static bool& JoinedBefore() { return SaveData::JoinedAnyStreakEventBefore; }
  static bool IsFetched(const Information& race) { return race.userStep != -1; }
  static int MissionId(const Information& race) { return race.userStep; }
  static int TotalMissions(const Information&) { return 3; }
};

// Runs the streak voyage: the first of a group to win enough levels in a row gets the reward of the stage.
class WinstreakEventManager : public ARaceEventManager<WinstreakEventManager, StreakVoyage> {
 public:
  std::string StageName;  // as the popup has last shown it

  int GetCurrentStep() const { return CurrentEventInfo().userStep; }
  int GetCurrentStageTarget() const;    // 0 if there is no such stage
  std::string GetStageNumeral() const;  // "I" to "III"
  std::vector<Game::MenuRewards::EventTypeAmount> GetRewardTypeAndAmountForRank() const {
    return CurrentEventInfo().GetConvertedRewards(GetCurrentStep() - 1);
  }
  int GetUserRank() const;  // index in the backend's order, or -1
  int GetUserRankAtFinish() const;

  KnotwellEventType EventType() const override { return KnotwellEventType::WinStreakEvent; }
  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::WinStreakEvent; }
  Game::MenuRewards::MenuRewardsAcquireType GetEventMenuRewardType(int) override {
    return EventUtils::ChestOfRank(4 - GetCurrentStep());  // the last of the three stages has the best one
  }
  bool CanPlayEarnAnimationAfterLevelFinished() override { return UserStatus() == Status::joined; }
  BannerLeaderboardPanelType GetBannerLeaderboardPanelType() override {
    return BannerLeaderboardPanelType::WinStreakEvent;
  }
  std::string GetTitle() override { return StageName.empty() ? bannerLeaderboardTitle.Text() : StageName; }

 protected:
  float QueryToBackendIntervalSeconds() const override { return 68; }
  void OnLoadingCompleted() override;
  void GameIsClosedOrCrashedOnGameplay() override;
  void OnInformationApplied() override;
  void OnRaceJoined() override;
  void OnRaceLevelFinished(bool isSuccess) override;
  void SendUnsentScore(const Action<bool>& onComplete) override;
  void ForgetUnsentScore() override;
  int GetRankAtFinish() const override { return GetUserRankAtFinish(); }
  int ClaimedMissions(MissionStatus status) const override {
    return GetCurrentStep() - (status == MissionStatus::claimed ? 0 : 1);
  }
  std::vector<std::string> Winners() const override { return {CurrentEventInfo().winnerUser}; }

 private:
  struct Push {
    int Streak = 0, Wins = 0, Losses = 0;
  };

  void SendStreak();  // and fetches what it has changed
  void OnPushCounted();

  // What the backend does not know yet: lost levels, and the wins in a row since the last one.
  int _losses = 0, _wins = 0;
  bool _isDirtyScore = false;  // A push is owed, after a join also without levels.
  std::optional<Push> _push;   // the last one, while it has no answer
  bool _isSending = false, _hasNews = false;  // which have come since then
  BOOST_DESCRIBE_CLASS(WinstreakEventManager, (Component), (bannerLeaderboardTitle), (), ())
};
