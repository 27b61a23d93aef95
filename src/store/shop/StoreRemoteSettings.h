#pragma once
#include <string>

#include "engine/base/Describe.h"

// Which products the collapsed store shows when the catalogue comes from remote config.
struct StoreRemoteSettings {
  static inline std::string CollapsedCoinOffers = "coin_offer_1,coin_offer_2";
  static inline bool StoreIsActive = true;  // a key of the remote side that the game does not read
  static inline std::string CollapsedBundleOffers =
      "bundle_one_time_offer,bundle_offer_1,bundle_offer_2,bundle_offer_3";
  static inline int CollapsedBundleOffersCount = 2;

  BOOST_DESCRIBE_CLASS(StoreRemoteSettings, (),
                       (CollapsedCoinOffers, StoreIsActive, CollapsedBundleOffers, CollapsedBundleOffersCount), (), ())
};
