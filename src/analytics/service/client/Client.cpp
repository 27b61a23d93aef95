#include "analytics/service/client/Client.h"

#include "analytics/service/TallymetricLogs.h"
#include "analytics/service/TallymetricSettings.h"
#include "analytics/service/client/ServiceAddress.h"
#include "analytics/service/client/Utils.h"

namespace Brivanta::Tallymetric::Client {

namespace {
constexpr const char* ClientTag = "Client";
}

Engine::Task<bool> Client::Initialize(Environment environment) {
  const TallymetricSettings& settings = TallymetricSettings::Current();
  const std::string url = ServiceAddress(
      environment == Environment::Production ? settings.configAddress : settings.developmentConfigAddress,
      "/analytics/config");
  if (!url.empty()) AnalyticsConfig = co_await Utils::FetchAnalyticsConfigAsync(url);
  if (AnalyticsConfig) Region = co_await AnalyticsConfig->FindBestRegionAsync();
  if (!AnalyticsConfig || !Region) {
    TallymetricLogs::Warning("Couldn't fetch AnalyticsConfig", ClientTag);
    co_return Initialized();
  }
  TallymetricLogs::Info(
      Engine::Format("region : {0}\ncloudPing : {1}\npoolId : {2}", Region->region, Region->cloudPing, Region->poolId),
      ClientTag);
  Events::Initialize(*Region);
  _initialized = true;
  co_return true;
}

Engine::Task<> Client::SendBatchedEvents(std::vector<Engine::JsonValue> events,
                                         std::function<void(bool, const Events::FailedIndexes&)> completion) {
  if (!Initialized()) co_return;
  const Events::FailedIndexes failed = co_await Events::SendBatchedEvents(std::move(events));
  completion(failed.empty(), failed);
}

Engine::Task<> Client::SendEvent(Engine::JsonValue event, std::function<void(bool)> completion) {
  completion(Initialized() && co_await Events::SendEvent(std::move(event)));
}

}  // namespace Brivanta::Tallymetric::Client
