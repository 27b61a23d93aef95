#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/frame/Time.h"
#include "meta/rewards/MenuRewardsData.h"
#include "sdk/core/save/MergeRule.h"
#include "sdk/core/util/TimeManager.h"
#include "store/season_pass/JourneyPassAction.h"

struct DiffInfo;

// One step of the season, with the player's progress in it.
struct JourneyPassEventStepData {
  int stepId = 0;  // step 0 holds the rewards for joining
  int collectedPoint = 0, targetPoint = 0;
  std::vector<EventTypeAmount> freeRewards, premiumRewards;  // timed rewards carry seconds
  bool freeRewardsAreCollected = false, premiumRewardsAreCollected = false;

  bool CanCollectFreeRewards() const { return collectedPoint >= targetPoint; }  // The step is filled.
  int AddPointsAndReturnRemainingAmountIfLeft(int amount);
  std::string ToString() const;

  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "stepId"},
      {Merge::GrowsInRun, "collectedPoint freeRewardsAreCollected premiumRewardsAreCollected"}};
  BOOST_DESCRIBE_CLASS(JourneyPassEventStepData, (),
                       (stepId, collectedPoint, targetPoint, freeRewards, premiumRewards, freeRewardsAreCollected,
                        premiumRewardsAreCollected),
                       (), ())
};

// The points of a step. The steps of the bonus bank are numbered on after the last step.
struct JourneyPassEventStepMinifiedData {
  int StepId = 0, CollectedPoint = 0, TargetPoint = 0;

  float Progress() const { return TargetPoint > 0 ? static_cast<float>(CollectedPoint) / TargetPoint : 0; }
  std::string ToString() const;

  bool operator==(const JourneyPassEventStepMinifiedData&) const = default;
  BOOST_DESCRIBE_CLASS(JourneyPassEventStepMinifiedData, (), (StepId, CollectedPoint, TargetPoint), (), ())
};

// A season with the player's progress.
struct JourneyPassEventData {
  using Claim = std::pair<MenuRewardsDatas, DiffInfo>;

  std::string eventId, metaId;
  int currentStepIndex = 1;  // of the step that fills
  std::vector<JourneyPassEventStepData> journeyPassEventStepDatas;
  Engine::DateTime journeyPassEventFinishTime;  // in local time
  bool hasPremiumStatusFromBackend = false;
  int bonusBankMilesPoint = 0, bonusBankBonusCoin = 0, bonusBankMaxCollectCoin = 0;
  int bonusBankCollectedPoint = 0;
  int bonusBankClaimedPoint = 0;  // the collected points that were paid out
  std::string logoFrameID, usernameEffectID;
  bool hasPremiumJourneyPass = false;                 // bought on this device
  bool isJourneyPassEventPopupTutorialShown = false;  // The player has joined.
  bool isPremiumUnlockAnimationEverPlayed = false;
  std::optional<PremiumRewards> premiumRewards;

  bool IsRunning() const { return TimeManager::GetSystemTime() < journeyPassEventFinishTime; }
  bool HasJourneyPassPremiumFromBackendOrSaveData() const {
    return hasPremiumStatusFromBackend || hasPremiumJourneyPass;
  }
  void SetHasJourneyPassPremiumFromBuyProcess() { hasPremiumStatusFromBackend = hasPremiumJourneyPass = true; }
  int MaxHealth() const;  // with the premium

  bool AreAllStepsCompleted() const;
  // Both throw without steps; a saved season always has some.
  const JourneyPassEventStepData& GetCurrentStepData() const;
  JourneyPassEventStepData& GetCurrentStepData();
  JourneyPassEventStepData* FindStep(int stepId);  // or null
  void IncrementCurrentStepIndex();

  int GetBonusBankStepCount() const;
  bool AreBonusBankCompleted() const { return IsBankFull(bonusBankCollectedPoint); }
  bool AreBonusBankAllCollected() const { return IsBankFull(bonusBankClaimedPoint); }
  bool CanFillBonusBank() const;  // Points that are won now go into the bank.
  int GetBonusBankCurrentStepIndex() const;
  int GetCurrentBonusBankStepCollectedPoint() const;
  int GetUnclaimedBonusBankPoint() const { return bonusBankCollectedPoint - bonusBankClaimedPoint; }
  int GetClaimableBonusBankStepCount() const;

  int GetClaimRewardsCount() const;
  int GetUnClaimedRewardCount() const;
  // Names the claim, so that a step that two devices collect before they hear of each other is paid once.
  DiffInfo StepReason(int stepId, bool isPremium) const;
  DiffInfo ClaimBankStep();  // marks the next one, and returns the same for its gold
  // Marks everything that can be claimed as claimed. The caller grants the first list; the second is for showing it,
  // with timed rewards in seconds.
  std::pair<std::vector<Claim>, std::vector<EventTypeAmount>> CollectAndGetUnClaimRewards();

  JourneyPassEventStepMinifiedData GetCurrentStateMinifiedData() const;
  std::optional<JourneyPassEventStepMinifiedData> GetGivenStepIdMinifiedData(int stepIndex) const;
  float GetCurrentStateProgressBarFillAmount() const { return GetCurrentStateMinifiedData().Progress(); }
  std::string ToString() const;

  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "eventId"},
      {Merge::EndsRun, "journeyPassEventFinishTime"},
      {Merge::GrowsInRun, "journeyPassEventStepDatas", JourneyPassEventStepData::Merging},
      {Merge::GrowsInRun,
       "currentStepIndex hasPremiumStatusFromBackend hasPremiumJourneyPass bonusBankCollectedPoint "
       "bonusBankClaimedPoint isJourneyPassEventPopupTutorialShown isPremiumUnlockAnimationEverPlayed"}};
  BOOST_DESCRIBE_CLASS(JourneyPassEventData, (),
                       (eventId, metaId, currentStepIndex, journeyPassEventStepDatas, journeyPassEventFinishTime,
                        hasPremiumStatusFromBackend, bonusBankMilesPoint, bonusBankBonusCoin, bonusBankMaxCollectCoin,
                        bonusBankCollectedPoint, bonusBankClaimedPoint, logoFrameID, usernameEffectID,
                        hasPremiumJourneyPass, isJourneyPassEventPopupTutorialShown, isPremiumUnlockAnimationEverPlayed,
                        premiumRewards),
                       (), ())

 private:
  bool IsBankFull(int points) const;
};

// The saved state of the season pass.
struct JourneyPassEventSaveData {
  static inline std::optional<::JourneyPassEventData> JourneyPassEventData;
  // A season that has ended while rewards were waiting in it.
  static inline std::optional<::JourneyPassEventData> PreviousJourneyPassEventData;
  // The last ones before that. One that comes back, such as after a start with a wrong clock, still has its points, its
  // premium and what was claimed.
  static inline std::vector<::JourneyPassEventData> DroppedSeasons;
  // What the popup has shown last; it animates from there.
  static inline std::optional<JourneyPassEventStepMinifiedData> PopupLastAnimatedStepMinifiedData;
  static inline bool IsTutorialShown = false;  // kept across the seasons

  static void Save();  // at the end of the frame
  static void Drop(::JourneyPassEventData season);
  static std::optional<::JourneyPassEventData> TakeBack(const std::string& eventId);
  static void OnRestored();

  static constexpr MergeRule Merging[] = {
      {Merge::Grows, "JourneyPassEventData PreviousJourneyPassEventData", ::JourneyPassEventData::Merging},
      {Merge::Replaced, "DroppedSeasons", ::JourneyPassEventData::Merging},
      {Merge::Grows, "IsTutorialShown"},
      {Merge::OfDevice, "PopupLastAnimatedStepMinifiedData"}};
  BOOST_DESCRIBE_CLASS(JourneyPassEventSaveData, (),
                       (JourneyPassEventData, PreviousJourneyPassEventData, DroppedSeasons,
                        PopupLastAnimatedStepMinifiedData, IsTutorialShown),
                       (), ())
};

// The remote settings of the season pass.
struct JourneyPassEventRemoteSettings {
  static inline bool JourneyPassIsActive = true;
  static inline int JourneyPassUnlockLevel = 37;
  // From 1 on they shorten the season for tests: the last step, and the number of bank steps.
  static inline int JourneyPassTempStageLimit = -1;
  static inline int JourneyPassTempBonusBankStageLimit = -1;

  BOOST_DESCRIBE_CLASS(JourneyPassEventRemoteSettings, (),
                       (JourneyPassIsActive, JourneyPassUnlockLevel, JourneyPassTempStageLimit,
                        JourneyPassTempBonusBankStageLimit),
                       (), ())
};
