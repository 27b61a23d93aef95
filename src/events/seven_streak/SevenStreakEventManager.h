#pragma once
#include <vector>

#include "board/effects/background/AdditionalBackgroundImageInformation.h"
#include "engine/tween/Tween.h"
#include "events/framework/BaseEventManager.h"
#include "events/framework/EventUtils.h"
#include "events/seven_streak/SevenStreakEventSaveData.h"
#include "events/seven_streak/SevenStreakPopupProperties.h"
#include "foundation/enums/AnalyticsWords.h"
#include "foundation/enums/GameState.h"

// Runs the seven streak event: a daily climb of seven levels won in a row, against 99 simulated players of whom some
// drop out at each step. Those who reach the top share a pot of gold.
class SevenStreakEventManager : public OfflineBaseEventManager<SevenStreakEventManager> {
 public:
  static constexpr const char* EventPopupName = "7StreakEvent_Popup";
  static constexpr const char* JoinPopupName = "7StreakEvent_InfoPopup";

  // The background of the levels that are played during a climb.
  Engine::Sprite sevenStreakInGamePlayBackgroundSprite;
  std::vector<AdditionalBackgroundImageInformation> additionalBackgroundImageInformations;

  int PreviousStepRemainingUserCount = 0;  // The popup animates from this count to the saved one.

  void JoinEvent();
  void DoActionForLevelCompleted();
  void DoActionForLevelLost();
  void CheckForState();
  bool CanShowAutoPopup() const;

  static DateTime GetEndDateTimeForCurrentJointEvent();  // of a climb that is joined now
  static int GoldEarnAmount();                           // the player's share of the pot

  static const std::vector<SevenStreakPlayerInfo>& GetOtherPlayerInfos();
  static int GetMyPlayerProfileFrameOuterSpriteIndex();
  static int GetMyPlayerProfileFrameNoTeamInnerSpriteIndex();

  static void ShowPopup(SevenStreakEventPopupAnimationState animation);
  static void ShowJoinPopup(SevenStreakEventInfoPopupType type);

  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::SevenStreakEvent; }
  bool CanShowInMainMenu(EventButtonShowType eventButtonShowType) override;
  bool WillMakeActionAfterMenuRewards() override;
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) override { ShowAutoPopup(); }
  std::optional<EventPopup> GetPopupNameIfWillShowUIAfterLevelCompleteAndBeforeMenuRewards() override;
  std::optional<EventPopup> WillShowUIAfterGameFailAndBeforeMenuShown() override;

  void OnCreated() override;

 protected:
  void OnLoadingCompleted() override;
  void OnLevelFinished(bool isSuccess) override;
  void GameIsClosedOrCrashedOnGameplay() override { GameIsLost(true, false); }

 private:
  void OnGameStateChanged(GameState oldState, GameState newState);
  void OnApplicationPreFocus(bool hasFocus);
  void OnResetRequested();

  bool IsEventDay(DateTime utc);
  DateTime GetNextSuitableEventDateUTCTime();
  void CatchUpWithClock();
  void CheckForUnlock();
  void ChangeState(SevenStreakEventState state);
  bool IsWaitOver(DateTime now);
  void RestartTimer();
  void OnSecondPassed();
  void UpdateRemainingUserCount(bool isUserWonLastLevel);
  void WinClimb();
  void GameIsLost(bool isUserKilledApp, bool isTimedOut);
  static void ShowAutoPopup();
  static void PopulateRandomOtherPlayerInfos();
  static void SendMissionEvent(int missionId, MissionStatus status, int claimedMissions);

  CachedEventDays _activeDays;
  Engine::Tween _timer;
  bool _isFailedEventUIDisplayed = false, _isInEventBeforeGamePlay = false, _hasEarnProgressInLastGamePlay = false;
  bool _hasEnteredGameplayAfterSuccess = false, _hasFocusChangedAfterSuccess = false;

  BOOST_DESCRIBE_CLASS(SevenStreakEventManager, (Component),
                       (sevenStreakInGamePlayBackgroundSprite, additionalBackgroundImageInformations), (), ())
};
