#pragma once
#include <optional>
#include <string>
#include <vector>

#include "foundation/economy/EventTypeAmount.h"
#include "sdk/core/save/MergeRule.h"
#include "store/purchases/StoreTypes.h"

// The remote settings of the limited-time offer.
struct LimitedTimeOffersEventRemoteSettings {
  static inline bool LimitedTimeOffersEventIsActive = true;
  // 0: never; 1: only in the session of the unlock and at the start of the next; 2: whenever the interval has passed.
  static inline int LimitedTimeOfferAutoPopupType = 2;
  static inline int LimitedTimeOfferAutoPopLevelInterval = 5;
  static inline int UseTempIndex = -1;  // which offer of the placement is used; an invalid index takes the first

  BOOST_DESCRIBE_CLASS(LimitedTimeOffersEventRemoteSettings, (),
                       (LimitedTimeOffersEventIsActive, LimitedTimeOfferAutoPopupType,
                        LimitedTimeOfferAutoPopLevelInterval, UseTempIndex),
                       (), ())
};

// One running offer. Its timed rewards count seconds.
struct LimitedTimeOffersEventData {
  std::vector<IAPItemReward> iapItemRewards;
  Iap::IAPKeyInfo iapKeyInfo;
  Engine::DateTime expireDateTime = NoEndTime;  // local time
  IAPProductMeta iapProductMeta;
  std::string title, badge, description;
  int autoPopupRemainingLevelToShow = 0, conditionalAutoPopRemainingLevelsToShow = 0;

  std::vector<Game::MenuRewards::EventTypeAmount> GetRewards() const;

  BOOST_DESCRIBE_CLASS(LimitedTimeOffersEventData, (),
                       (iapItemRewards, iapKeyInfo, expireDateTime, iapProductMeta, title, badge, description,
                        autoPopupRemainingLevelToShow, conditionalAutoPopRemainingLevelsToShow),
                       (), ())
};

// The saved offer, and what the player has seen of the feature.
struct LimitedTimeOffersEventSaveData {
  static inline std::optional<LimitedTimeOffersEventData> limitedTimeOffersEventData;
  static inline bool IsPopupEverOpened = false, Unlocked = false;
  static inline int UnlockedSessionId = 0;

  static constexpr MergeRule Merging[] = {{Merge::Newest, "limitedTimeOffersEventData"},
                                          {Merge::Grows, "IsPopupEverOpened Unlocked"},
                                          {Merge::OfDevice, "UnlockedSessionId"}};
  BOOST_DESCRIBE_CLASS(LimitedTimeOffersEventSaveData, (),
                       (limitedTimeOffersEventData, IsPopupEverOpened, Unlocked, UnlockedSessionId), (), ())
};
