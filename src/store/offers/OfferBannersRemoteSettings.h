#pragma once
#include <string>

#include "store/offers/OfferBanner.h"

// On which screens offer banners are shown, and in which order.
struct OfferBannersRemoteSettings {
  static inline bool AddMovesOffersActive = true, NoLivesOffersActive = true, FailRetryOffersActive = true;
  static inline std::string OfferBannersPriorities =
      R"({"RescueOffer":0,"LimitedTimeOffer":10,"JourneyPassOffer":"30"})";

  static bool IsActiveOn(OfferPlacementType placement);
  static int GetOfferBannerPriority(OfferBannersType offerBannersType);  // lower comes first

  BOOST_DESCRIBE_CLASS(OfferBannersRemoteSettings, (),
                       (AddMovesOffersActive, NoLivesOffersActive, FailRetryOffersActive, OfferBannersPriorities), (),
                       ())
};
