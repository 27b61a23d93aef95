#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/base/Describe.h"

BOOST_DEFINE_ENUM_CLASS(AdType, Banner, Interstitial, Offerwall, Rewarded, AppOpen)
BOOST_DEFINE_ENUM_CLASS(AudioAdPlaybackResult, Unknown, Finished, Skipped, Stopped, Canceled, Failed, AdExpired,
                        UserClose, VolumeChanged, AdRemovedByDev)

// What became of one ad.
struct AdEvent {
  std::string AdEventName, Network;
  ::AdType AdType = {};
  std::string AdName;  // the feature that asked for it
  std::string InstanceId, InstanceName, ScreenName, PlatformId;
};

struct AdSuccessEvent : AdEvent {
  std::optional<double> Cpm;
  std::string CpmCurrency;
};

struct AdErrorEvent : AdEvent {
  std::int64_t AdErrorCode = 0;
};

// What an impression has earned.
struct AdInfo {
  double Revenue = 0;
  std::string NetworkName, Placement;
};

struct AudioAdInfo {
  float EstimatedRevenue = 0;
};
