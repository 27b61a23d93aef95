/*
 * Declares the object that joins the race to the rest of the game: the base class brings loading,
 * level results and automatic popups, and the two banner interfaces bring the level start banners.
 * The race itself is kept in RushRace(), so the static functions need no instance. The members
 * hold only display texts and what belongs to the current session, and a restart rebuilds the
 * timer from the saved race.
 */
#pragma once
#include <optional>

#include "engine/text/LocalisedText.h"
#include "events/framework/BannerEvents.h"
#include "events/framework/BaseEventManager.h"
#include "events/framework/EventUtils.h"
#include "events/rush/RushEventPopupProperties.h"
#include "events/rush/RushEventSaveData.h"
#include "events/rush/RushLevelScore.h"
#include "foundation/enums/AnalyticsWords.h"

// Runs the rush event: a timed race against four bots in which colour-blaster hits of won levels score. Joining gives
// unlimited lives for the race, and only the first place gets a prize.
class RushEventManager : public OfflineBaseEventManager<RushEventManager>,
                         public IBannerLeaderboardEvent,
                         public IBannerJoinEvent {
 public:
  Engine::LocalisedText blasterRushRewardTextTerm, bannerLeaderboardTitle, blasterRushStartedLocalizedString;
  bool ShouldOpenLevelStartPopupAfter = false;  // The level start banner has opened the popup.

  // Tests the state alone, without the unlock check that most decisions in the source file add.
  static bool IsRushEventActive() { return RushRace().rushEventState == RushEventState::Joined; }
  static void ShowPopup(bool displayZeroScore = false, RushEventInfoPopupType type = RushEventInfoPopupType::Default);
  static void AskForUsernameAndShowPopup();
  static int CreateUniqueIDFromDateTime(DateTime date);
  static std::vector<RushEventRaceBotPlayerInformation> CreateAndGetRushEventBotPlayerInformations();
  static void DebugMethod_IncreaseMyPlayerScore(int amount);
  static void DebugMethod_ShortenRace(std::chrono::microseconds by);

  void CheckForRushEventUnlock();
  bool CheckForDaySuitabilityForRushEvent();  // also records the id of the period
  void CheckForNextRushEvent();
  // Has to be asked before ShowAutoPopup, which does not repeat the tests of settings, counts and
  // marks.
  bool CanShowAutoPopup() const;
  void ShowAutoPopup();

  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::RushEvent; }
  float GetEventPriority() override;
  bool WillMakeActionAfterMenuRewards() override;
  // The trigger is ignored, so every kind of sequence leads to the same choice of popup.
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) override { ShowAutoPopup(); }
  bool CanShowInMainMenu(EventButtonShowType eventButtonShowType) override;
  bool CanPlayEarnAnimationAfterLevelFinished() override { return _hasEarnPointsInLastPlayedGame; }
  Game::MenuRewards::MenuRewardsAcquireType GetEventMenuRewardType(int userRank) override;

  // True only while joined, whereas the join banner needs a race open for joining, so the two
  // banners never show together.
  bool CanShowInBannerLeaderboardPanel() override { return IsRushEventActive(); }
  void OnBannerClicked() override;
  BannerLeaderboardPanelType GetBannerLeaderboardPanelType() override { return BannerLeaderboardPanelType::RushEvent; }
  std::vector<BannerLeaderboardPlayerData> GetPlayerDatas() override;
  std::string GetTitle() override { return bannerLeaderboardTitle; }

  bool ShouldCloseLevelStartPopupAfterJoinClickAtBannerJoin() override { return true; }
  bool CanShowInBannerJoinEventPanel() override;
  void OnJoinButtonClicked(const Action<>& onComplete) override;

  void OnCreated() override;

 protected:
  void OnLoadingCompleted() override;
  void OnLevelFinished(bool isSuccess) override;

 private:
  static void SendRushEventDataEvent(MissionStatus missionStatus, int claimedMissions);
  static void CheckForSendingRushEventDataEvent();
  static void FinishRace();
  static void LimitDuration();

  void OnJoinRequested();
  void OnRushEventJoined();
  void OnClaimRewards();
  void GrantPrize(const std::string& race);
  void OnLevelLoaded();
  void EndLevelScore();
  void StartTimer();

  std::optional<RushLevelScore> _levelScore;  // while a level of the race is played
  // True after a won race level that scored; cleared when a level loads and at the start of each
  // level result.
  bool _hasEarnPointsInLastPlayedGame = false;
  // Not saved: after a restart the invitation may pop up again, within the count for the period.
  bool _hasShownAutoJoinPopupForThisSession = false;
  CachedEventDays _activeDays;
  // Runs while a race is joined. StartTimer stops the old routine before it stores a new one.
  Engine::Routine _timer;

  BOOST_DESCRIBE_CLASS(RushEventManager, (Component),
                       (blasterRushRewardTextTerm, bannerLeaderboardTitle, blasterRushStartedLocalizedString), (), ())
};
