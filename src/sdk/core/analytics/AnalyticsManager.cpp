#include "sdk/core/analytics/AnalyticsManager.h"

#include "sdk/core/util/SDKLog.h"

void AnalyticsManager::AddPlatform(std::unique_ptr<AnalyticsPlatformBase> platform) {
  const char* name = boost::describe::enum_to_string(platform->PlatformID(), "");
  SDKLog::Info(Engine::Format("Creating analytics platform with name {}", name));
  Installed& installed = *_installed.emplace_back(std::make_unique<Installed>());
  installed.Platform = std::move(platform);
  installed.Platform->OnInitializeFinished.Add(this, [&installed] {
    for (const Call& call : std::exchange(installed.Waiting, {})) Engine::Guarded([&] { call(*installed.Platform); });
  });
}

void AnalyticsManager::Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) {
  if (_installed.empty())
    SDKLog::Info("Forcing AnalyticsManager to use Dummy platform, since there is no platform available.");
  for (const auto& installed : _installed) Engine::Guarded([&] { installed->Platform->Initialize(consentStatus); });
}

void AnalyticsManager::OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) {
  SendToAll([consentStatus](AnalyticsPlatformBase& platform) { platform.DataSharableChanged(consentStatus); });
}

void AnalyticsManager::Send(Installed& installed, const Call& call) {
  if (installed.Platform->IsInitialized())
    Engine::Guarded([&] { call(*installed.Platform); });
  else if (installed.Waiting.size() < MostWaiting)
    installed.Waiting.push_back(call);
}

void AnalyticsManager::SendToAll(const Call& call) {
  for (const auto& installed : _installed) Send(*installed, call);
}

void AnalyticsManager::LogGenericEvent(const std::string& key) {
  SDKLog::Info(Engine::Format("Sending generic log event with key '{}", key));
  SendToAll([key](AnalyticsPlatformBase& platform) { platform.LogGenericEvent(key); });
}

void AnalyticsManager::LogGenericEventWithParams(const std::string& key, const Params& params) {
  SendToAll([key, params](AnalyticsPlatformBase& platform) { platform.LogGenericEventWithParams(key, params); });
}

void AnalyticsManager::LogGenericEventWithParams(const std::string& key, AnalyticPlatform platform,
                                                 const Params& params) {
  for (const auto& installed : _installed)
    if (installed->Platform->PlatformID() == platform)
      Send(*installed, [key, params](AnalyticsPlatformBase& each) { each.LogGenericEventWithParams(key, params); });
}

std::vector<std::pair<std::string, std::string>> AnalyticsManager::GetUserIdsEachPlatform() const {
  std::vector<std::pair<std::string, std::string>> ids;
  for (const auto& installed : _installed)
    ids.emplace_back(boost::describe::enum_to_string(installed->Platform->PlatformID(), ""),
                     installed->Platform->UserId());
  return ids;
}
