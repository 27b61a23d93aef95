#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "events/framework/OnlineBaseEventManager.h"
#include "meta/rewards/RewardClaim.h"
#include "store/season_pass/JourneyPassEventData.h"
#include "store/season_pass/JourneyPassEventMetaInformationContainer.h"

// Runs the season pass: fetches the season, turns won levels into points, grants what the player claims, and sells the
// premium. JourneyPassBackend.cpp has the exchange with the backend.
class JourneyPassEventManager : public ScorelessOnlineEventManager<JourneyPassEventManager> {
 public:
  static constexpr const char* PremiumProductId = "journey_pass";

  JourneyPassEventMetaInformationContainer journeyPassEventMetaInformationContainer;
  Engine::LocalisedText rewardsLocalizedString;  // follows the season's name
  Engine::LocalisedText internetConnectionNeededLocalizedString, premiumWaitsLocalizedString, seasonOverLocalizedString;

  // The premium was bought outside the menu, and its presentation follows there.
  bool IsJourneyPassPurchasedFromOutofMovePanelButAnimationDidntPlayAtMenu = false;

  // Fetches the season and then requests the check of the lives, whose maximum a premium raises. False: there is none.
  static bool FetchSeason();

  // Queries. The static ones also answer while there is no manager.
  static bool HasPremium();
  static bool CanInsistOnGameQuit();                          // Winning the running level would complete a step.
  static std::pair<int, int> GetCurrentProgressValueTuple();  // collected, target
  static std::string GetJourneyPassEventName(const std::string& metaId = {});  // empty: the current season
  static bool IsFrameIdPremium(const std::string& logoFrameIdToCheck);
  static std::string GetDefaultCosmeticKey();
  static bool CanBeShownAtOutOfMovePanel();  // The premium can be bought.
  const JourneyPassEventMetaInformationContainer& GetJourneyPassEventMetaContainer() const {
    return journeyPassEventMetaInformationContainer;
  }
  const JourneyPassEventMetaInformation& GetCurrentJourneyPassEventMetaInformation() const;
  const JourneyPassEventMetaInformation& GetPreviousJourneyPassEventMetaInformation() const;
  std::string IAPId() const;  // empty until the catalogue is known

  // Points.
  bool CanEarnPoint() const;
  void ProcessGainedPoints(int pointGain);
  bool HasEarnedPointInThisLevel() const { return _hasEarnedPointInThisLevel; }
  void ResetHasEarnedPointInThisLevel() { _hasEarnedPointInThisLevel = false; }
  // The state before the last points.
  int BeforeEarnPointUnclaimedRewardCount() const { return _beforeEarnPointUnclaimedRewardCount; }
  float BeforeEarnPointProgressPercentage() const {
    return _beforeEarnPointState ? _beforeEarnPointState->Progress() : 0;
  }

  // Claims. Everything is granted and saved before these return.
  std::vector<EventTypeAmount> ClaimAllRewards();  // Returns what to show, with timed rewards in seconds.
  void CollectPreviousUnClaimRewards();            // and shows it
  // Asks for a gift to the player's team. The backend pays gold for it, so use ClaimReward with TeamGiftClaims.
  static void CollectTeamGift(const std::string& messageId, const Action<ClaimAnswer>& onComplete);
  static const ClaimSource TeamGiftClaims;  // each one is named by the id of the chat message

  // Shows what the premium gives; it was granted at the purchase.
  void GivePremiumRewards(bool continueByShowingPopup, const Action<>& rewardAnimationShowingCompletedCallback);
  // Opens the season for a player who has come from another popup. If it ended meanwhile, its rewards are paid out.
  void ShowSeason();

  // The player takes part in the season from now on.
  static void Join();
  static bool IsTutorialDue();
  static void SetTutorialShown();
  void SendJoinedData();

  KnotwellEventType EventType() const override { return KnotwellEventType::JourneyPassEvent; }
  int UnlockLevel() const override { return JourneyPassEventRemoteSettings::JourneyPassUnlockLevel; }
  ManagerIdentifierName GetManagerIdentifierName() const override { return ManagerIdentifierName::JourneyPassEvent; }
  bool CanShowInMainMenu(EventButtonShowType eventButtonShowType) override;
  bool CanPlayEarnAnimationAfterLevelFinished() override { return HasEarnedPointInThisLevel(); }
  bool ShouldBlockMenuRewardsUI() override;
  bool WillMakeActionAfterMenuRewards() override;
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) override;
  std::optional<EventPopup> GetPopupNameIfWillShowUIAfterLevelCompleteAndBeforeMenuRewards() override;

  void OnCreated() override;

 protected:
  float QueryToBackendIntervalSeconds() const override { return -1; }
  void OnLoadingCompleted() override;
  void OnLevelFinished(bool isSuccess) override;
  void FetchDataFromBackend() override;

 private:
  void ConvertJourneyPassActionToData(const JourneyPassAction& journeyPassAction);
  void ResetJourneyPassEventData(bool resetPreviousEventIdAndData, bool sendQueryAfter);
  static bool EndsSeason(const JourneyPassAction& answer);  // The present season is over for the backend.
  void ApplyWaitingAnswer();
  void AnnounceUpdate();
  static bool HasSeasonToFetch();
  void ReduceHealth(DiffReasonAction action) const;

  void OnLevelChanged();
  void OnJourneyPassFreeRewardsAreCollected(const JourneyPassEventStepData& step);
  void OnJourneyPassPremiumRewardsAreCollected(const JourneyPassEventStepData& step);
  void ClaimStep(int stepId, bool isPremium);
  static void GrantClaims(const std::vector<JourneyPassEventData::Claim>& claims, bool isShownLater);
  void OnJourneyPassEventDataResetRequested();
  void OnRequestJourneyPassEventBonusBankClaim();
  void OnIAPInfoUpdated();
  Engine::Task<> FetchAfterTheEnd();
  void OnRequestedJourneyPassEventPremiumPurchaseStartOperation(const Action<bool>& onResult);
  bool IsPurchasing() const;
  bool OnPurchased();
  void ShowJourneyPassEventTutorial();
  const JourneyPassEventMetaInformation& ThemeOf(const std::optional<JourneyPassEventData>& season) const;

  void SendEvent(const char* joinType, int missionId, const char* missionStatus, int claimedMissions) const;
  void SendEligibilityData(const std::string& eventId) const;

  bool _hasEarnedPointInThisLevel = false;
  std::optional<JourneyPassEventStepMinifiedData> _beforeEarnPointState;
  int _beforeEarnPointUnclaimedRewardCount = 0;
  int _lastStatusCodeForJourneyPassData = -1;
  std::optional<JourneyPassAction> _waitingAnswer;  // arrived during a purchase
  bool _isPlayerWaiting = false;                    // has tapped the button of a season that is over
  bool _isPremiumElsewhere = false;                 // bought for a season that this device does not have yet
  Engine::Routine _endRoutine;

  BOOST_DESCRIBE_CLASS(JourneyPassEventManager, (Component),
                       (journeyPassEventMetaInformationContainer, rewardsLocalizedString,
                        internetConnectionNeededLocalizedString, premiumWaitsLocalizedString,
                        seasonOverLocalizedString),
                       (), ())
};
