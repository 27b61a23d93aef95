#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Describe.h"

BOOST_DEFINE_ENUM_CLASS(AnalyticPlatform, Facebook, Firebase, GameAnalytics, Tallymetric, Dummy, AnalyticsCacher)

// Hands events to the services that want them; there are none yet.
class AnalyticsManager {
 public:
  using Params = std::vector<std::pair<std::string, std::string>>;

  void LogGenericEventWithParams(const std::string& /*eventName*/, AnalyticPlatform /*platform*/,
                                 const Params& /*params*/) {}
};
