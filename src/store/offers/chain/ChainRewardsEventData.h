#pragma once
#include <optional>
#include <string>
#include <vector>

#include "foundation/economy/EventTypeAmount.h"
#include "foundation/records/BackendRecords.h"
#include "sdk/core/save/MergeRule.h"

// How the popup draws the chain.
BOOST_DEFINE_ENUM_CLASS(ChainRewardEventType, Vertical, Linked)

// The remote settings of the chain of rewards.
struct ChainRewardsEventRemoteSettings {
  static inline bool ChainRewardsEventActive = true;
  static inline ChainRewardEventType tempForcedEventType = ChainRewardEventType::Vertical;
  static inline bool UseTempForcedEventType = false;  // the layout above replaces the backend's
  // In which session of the chain it pops at the start; the one in which it arrived is 1. 0: never.
  static inline int ChainRewardsForcedPopSession = 2;

  BOOST_DESCRIBE_CLASS(ChainRewardsEventRemoteSettings, (),
                       (ChainRewardsEventActive, tempForcedEventType, UseTempForcedEventType,
                        ChainRewardsForcedPopSession),
                       (), ())
};

// One step. Its timed rewards count seconds.
struct ChainRewardsEventStepData {
  int stepId = 0;
  std::string iapKey;  // empty for a free step
  std::optional<Game::Common::IapKey> iapKeyData;
  float price = 0;
  std::string currencyCode;
  std::vector<Game::MenuRewards::EventTypeAmount> rewards;
  bool isCollected = false;

  bool IsFree() const { return iapKey.empty(); }
  std::string GetPlatformIAPKey() const { return iapKeyData ? iapKeyData->android_key : ""; }

  static constexpr MergeRule Merging[] = {{Merge::NamesRun, "stepId"}, {Merge::GrowsInRun, "isCollected"}};
  BOOST_DESCRIBE_CLASS(ChainRewardsEventStepData, (),
                       (stepId, iapKey, iapKeyData, price, currencyCode, rewards, isCollected), (), ())
};

// A chain, whose steps are collected in the order of their ids.
struct ChainRewardsEventData {
  ChainRewardEventType chainRewardEventType = {};
  Engine::DateTime endDateTime;  // local time
  std::vector<ChainRewardsEventStepData> chainRewardsEventStepDatas;
  std::string eventId;
  bool isPopupEverOpened = false;
  int conditionalAutoPopRemainingLevelsToShow = 0;

  int GetCurrentStepIndex() const;  // of the first step that is not collected
  bool AreAllStepsCollected() const;
  // Null past the end.
  const ChainRewardsEventStepData* GetStepData(int index) const;
  const ChainRewardsEventStepData* GetCurrentStepData() const { return GetStepData(GetCurrentStepIndex()); }

  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "eventId"},
      {Merge::EndsRun, "endDateTime"},
      {Merge::GrowsInRun, "chainRewardsEventStepDatas", ChainRewardsEventStepData::Merging},
      {Merge::GrowsInRun, "isPopupEverOpened"}};
  BOOST_DESCRIBE_CLASS(ChainRewardsEventData, (),
                       (chainRewardEventType, endDateTime, chainRewardsEventStepDatas, eventId, isPopupEverOpened,
                        conditionalAutoPopRemainingLevelsToShow),
                       (), ())
};

// The saved chain, and what the player has seen of the feature.
struct ChainRewardsEventSaveData {
  static inline std::optional<ChainRewardsEventData> chainRewardsEventData;
  static inline std::optional<ChainRewardsEventData> droppedEventData;  // the last chain, in case it comes back
  static inline bool IsAutoPopupShown = false;                          // from then on only conditions make it pop
  static inline int unlockedSessionId = 0;                              // the session in which the first chain arrived

  static constexpr MergeRule Merging[] = {{Merge::Grows, "chainRewardsEventData", ChainRewardsEventData::Merging},
                                          {Merge::Replaced, "droppedEventData", ChainRewardsEventData::Merging},
                                          {Merge::Grows, "IsAutoPopupShown"},
                                          {Merge::OfDevice, "unlockedSessionId"}};
  BOOST_DESCRIBE_CLASS(ChainRewardsEventSaveData, (),
                       (chainRewardsEventData, droppedEventData, IsAutoPopupShown, unlockedSessionId), (), ())
};
