#pragma once
#include "analytics/service/client/AnalyticsConfig.h"

namespace Brivanta::Tallymetric::Client {

namespace Constants {
constexpr int TRY_DELAY_MILLIS = 100;  // doubled after each try
constexpr int MAX_TRY_COUNT = 8;
}  // namespace Constants

// Fetches the analytics configuration.
struct Utils {
  using Fetched = Engine::Task<std::optional<AnalyticsConfig>>;

  static Fetched FetchAnalyticsConfigAsync(std::string url);  // tries again while there is no answer
  static Fetched GetAnalyticsConfigAsync(std::string url);    // throws Engine::JsonError if the answer is malformed
};

}  // namespace Brivanta::Tallymetric::Client
