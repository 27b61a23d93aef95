/*
 * Turns ad events into named parameters for analytics adapters. Both functions copy the shared
 * fields under the same names, AdName becoming AdOrigin; AdEventName and PlatformId are left out,
 * so a caller that needs them adds them itself.
 */
#pragma once
#include <string>
#include <utility>
#include <vector>

#include "sdk/core/analytics/AdRecords.h"
#include "sdk/core/analytics/AnalyticsValue.h"

// The parameters with which analytics adapters describe ad events.
namespace Brivanta::MarketingSDK::Core::Utilities::Analytics::Utils {

using AdEventTuple = std::vector<std::pair<std::string, AnalyticsValue>>;

inline AdEventTuple CreateAdErrorEventTuple(const AdErrorEvent& ad) {
  return {{"AdErrorCode", ad.AdErrorCode}, {"Network", ad.Network},       {"AdType", ad.AdType},
          {"AdOrigin", ad.AdName},         {"InstanceId", ad.InstanceId}, {"InstanceName", ad.InstanceName},
          {"Screen", ad.ScreenName}};
}

// Revenue is the Cpm value, unscaled. An event without one still carries Revenue, as 0, so 0 can
// also mean unknown.
inline AdEventTuple CreateAdSuccessEventTuple(const AdSuccessEvent& ad) {
  return {{"Network", ad.Network},
          {"AdType", ad.AdType},
          {"AdOrigin", ad.AdName},
          {"InstanceId", ad.InstanceId},
          {"InstanceName", ad.InstanceName},
          {"Revenue", ad.Cpm.value_or(0)},
          {"RevenueCurrency", ad.CpmCurrency},
          {"Screen", ad.ScreenName}};
}

}  // namespace Brivanta::MarketingSDK::Core::Utilities::Analytics::Utils
