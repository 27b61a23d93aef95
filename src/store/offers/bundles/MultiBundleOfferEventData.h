#pragma once
#include <optional>
#include <string>
#include <vector>

#include "foundation/economy/EventTypeAmount.h"
#include "foundation/records/BackendRecords.h"
#include "sdk/core/save/MergeRule.h"
#include "store/purchases/StoreTypes.h"

// What ends the offer: the first bundle that is bought, or the last one. Buying all at once always ends it.
BOOST_DEFINE_ENUM_CLASS(MultiBundleOfferEventType, type1, type2)

// The remote settings of the offer of bundles.
struct MultiBundleOfferEventRemoteSettings {
  static inline bool MultiBundleOfferActive = true;
  static inline MultiBundleOfferEventType MboTempForcedEventType = MultiBundleOfferEventType::type1;
  static inline bool MboUseTempForcedEventType = false;  // the type above replaces the backend's
  static inline int MultiOfferSessionAutoPopActive = 3;  // sessions between two pops at the start
  static inline int MultiOfferLevelAutoPopActive = 20;   // wins between two pops after a level; below 1: none

  BOOST_DESCRIBE_CLASS(MultiBundleOfferEventRemoteSettings, (),
                       (MultiBundleOfferActive, MboTempForcedEventType, MboUseTempForcedEventType,
                        MultiOfferSessionAutoPopActive, MultiOfferLevelAutoPopActive),
                       (), ())
};

// One bundle. Its timed rewards count seconds.
struct MultiBundleOfferEventSingleOfferData {
  std::optional<Game::Common::IapKey> iapKeyData;
  std::string badge;  // of the bundle that holds all others
  bool isBought = false;
  IAPProductMeta iapProductMeta;
  std::vector<Game::MenuRewards::EventTypeAmount> rewards;

  std::string GetPlatformIAPKey() const { return iapKeyData ? iapKeyData->android_key : ""; }
  bool HasUnlimitedHealthInRewards() const;

  static constexpr MergeRule Merging[] = {{Merge::Grows, "isBought"}};
  BOOST_DESCRIBE_CLASS(MultiBundleOfferEventSingleOfferData, (), (iapKeyData, badge, isBought, iapProductMeta, rewards),
                       (), ())
};

// An offer of several bundles, each alone or all together.
struct MultiBundleOfferEventData {
  std::string eventId, eventLocalizedName;
  MultiBundleOfferEventType multiBundleOfferEventType = {};
  Engine::DateTime endDateTime;  // local time
  std::vector<MultiBundleOfferEventSingleOfferData> multiBundleOfferEventSingleOfferDatas;
  std::optional<MultiBundleOfferEventSingleOfferData> multiBundleOfferEventBuyAllData;
  int autoPopupRemainingLevelToShow = 0;
  int autoPopupShowSession = 0;  // the session from which it may pop at the start again; 0: it never has
  int conditionalAutoPopRemainingLevelsToShow = 0;

  bool IsAnySingleOfferBought() const;
  bool AreAllSingleOffersBought() const;
  bool IsBuyAllBought() const { return multiBundleOfferEventBuyAllData && multiBundleOfferEventBuyAllData->isBought; }
  bool IsSoldOut() const;

  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "eventId"},
      {Merge::EndsRun, "endDateTime"},
      {Merge::GrowsInRun, "multiBundleOfferEventSingleOfferDatas multiBundleOfferEventBuyAllData",
       MultiBundleOfferEventSingleOfferData::Merging}};
  BOOST_DESCRIBE_CLASS(MultiBundleOfferEventData, (),
                       (eventId, eventLocalizedName, multiBundleOfferEventType, endDateTime,
                        multiBundleOfferEventSingleOfferDatas, multiBundleOfferEventBuyAllData,
                        autoPopupRemainingLevelToShow, autoPopupShowSession, conditionalAutoPopRemainingLevelsToShow),
                       (), ())
};

// The saved offers.
struct MultiBundleOfferEventSaveData {
  static inline std::optional<MultiBundleOfferEventData> multiBundleOfferEventData;
  static inline std::optional<MultiBundleOfferEventData> droppedEventData;  // the last offer, in case it comes back

  static constexpr MergeRule Merging[] = {
      {Merge::Grows, "multiBundleOfferEventData", MultiBundleOfferEventData::Merging},
      {Merge::Replaced, "droppedEventData", MultiBundleOfferEventData::Merging}};
  BOOST_DESCRIBE_CLASS(MultiBundleOfferEventSaveData, (), (multiBundleOfferEventData, droppedEventData), (), ())
};
