#include "analytics/service/client/Utils.h"

#include <algorithm>
#include <cmath>

#include "analytics/service/TallymetricLogs.h"
#include "engine/base/Random.h"
#include "engine/data/Record.h"
#include "engine/net/HttpTask.h"
#include "sdk/backend/BackendServers.h"

namespace Brivanta::Tallymetric::Client {

namespace {

constexpr float LongestTryDelay = 25600;  // milliseconds

void LogFailedFetch(const char* where, const std::string& message) {
  TallymetricLogs::Warning(Engine::Format("{0} failed -> message : {1}\nstack trace : {0}", where, message), where);
}

// A random part of the wait keeps the games apart that lost the service at the same moment.
int MillisecondsBeforeNextTry(int tryCount) {
  const float longest =
      std::min(Constants::TRY_DELAY_MILLIS * std::exp2(static_cast<float>(tryCount)), LongestTryDelay);
  return Engine::VisualRandom().Range(static_cast<int>(0.9f * longest), static_cast<int>(longest));
}

}  // namespace

Utils::Fetched Utils::FetchAnalyticsConfigAsync(std::string url) {
  try {
    for (int n = 0; n < Constants::MAX_TRY_COUNT; ++n) {
      if (auto config = co_await GetAnalyticsConfigAsync(url)) co_return config;
      url = BackendServers::Elsewhere(url);
      co_await Engine::RealSeconds(MillisecondsBeforeNextTry(n) / 1000.0);
    }
  } catch (const std::exception& error) {
    LogFailedFetch("FetchAnalyticsConfigAsync", error.what());
  }
  co_return std::nullopt;
}

Utils::Fetched Utils::GetAnalyticsConfigAsync(std::string url) {
  const Engine::HttpAnswer answer = co_await Engine::FetchHttp({.Address = url});
  if (answer.Status == 0) LogFailedFetch("GetAnalyticsConfigAsync", "no answer from " + url);
  if (!answer.IsSuccess()) co_return std::nullopt;
  AnalyticsConfig config;
  std::string error;
  if (!Engine::ReadJson(answer.Body, config, error)) throw Engine::JsonError(error);
  co_return config;
}

}  // namespace Brivanta::Tallymetric::Client
