#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Describe.h"

BOOST_DEFINE_ENUM_CLASS(AdMediationPlatform, ApplovinMax, IronSource, Unknown)
BOOST_DEFINE_ENUM_CLASS(AdType, Banner, Interstitial, Offerwall, Rewarded, AppOpen)
BOOST_DEFINE_ENUM_CLASS(AudioAdPlaybackResult, Unknown, Finished, Skipped, Stopped, Canceled, Failed, AdExpired,
                        UserClose, VolumeChanged, AdRemovedByDev)

// Why no ad was shown, as the SDK numbers it.
enum class AdFailReason { Offline = -4, DisplayFailed, NotReady, Unknown };

// The values that all ad events have.
struct AdEvent {
  std::string AdEventName, Network;
  ::AdType AdType = {};
  std::string AdName;  // the feature that requested the ad
  std::string InstanceId, InstanceName, ScreenName, PlatformId;
};

// A successful step in the life cycle of an ad.
struct AdSuccessEvent : AdEvent {
  std::optional<double> Cpm;
  std::string CpmCurrency;
};

// A failed step in the life cycle of an ad.
struct AdErrorEvent : AdEvent {
  std::int64_t AdErrorCode = 0;
};

// The revenue and origin of one ad impression.
struct AdInfo {
  double Revenue = 0;
  std::string NetworkName, Placement;
  AdMediationPlatform AdPlatform = AdMediationPlatform::Unknown;
  std::string AdUnitId, AdFormat, RevenuePrecision;
};

// The revenue of one audio ad.
struct AudioAdInfo {
  float EstimatedRevenue = 0;
};
