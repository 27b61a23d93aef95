#pragma once
#include <string>

#include "engine/frame/Time.h"
#include "foundation/enums/RewardTypes.h"
#include "sdk/core/iap/IAPInfo.h"

namespace Iap = Brivanta::MarketingSDK::Core::IAP;

using Game::EventSystem::ProgressiveEvent::EventRewardType;
using Iap::IAPProductData;

// The end time of an offer that does not end: the last second that a saved date can hold.
inline constexpr Engine::DateTime NoEndTime =
    std::chrono::sys_days(std::chrono::year(9999) / 12 / 31) + std::chrono::seconds(86399);

// The names are those of the catalogue's offer placements.
BOOST_DEFINE_ENUM_CLASS(IAPOfferPlacementNames, limited_offers, rescue_offers, multi_offers)

namespace Game::Store {
BOOST_DEFINE_ENUM_CLASS(BadgeType, None, MostPopular, SuperSale, BestValue)
BOOST_DEFINE_ENUM_CLASS(BorderType, None, Blue, Green, Purple)
BOOST_DEFINE_ENUM_CLASS(OfferType, JourneyPassEvent)
}  // namespace Game::Store

// The price of a product in the player's currency. An unknown product has no currency code.
struct IAPProductMeta {
  float price = 0;
  std::string currencyCode;
  BOOST_DESCRIBE_CLASS(IAPProductMeta, (), (price, currencyCode), (), ())
};

// One reward of a catalogue product. A timed one counts minutes in the store's bundles and seconds in offers.
struct IAPItemReward {
  EventRewardType RewardType = {};
  int RewardAmount = 0;

  bool operator==(const IAPItemReward&) const = default;
  BOOST_DESCRIBE_CLASS(IAPItemReward, (), (RewardType, RewardAmount), (), ())
};
