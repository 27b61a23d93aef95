/*
 * Creates one platform for each registered adapter, wraps it in a cacher and passes calls on
 * through that. The constructor fills the list, so calls made before Initialize are already
 * queued. Initialize then starts the platforms, and each cacher replays its queue when its own
 * platform reports that it is ready, independently of the others. Send copies its arguments, since
 * a queued call can run long after the caller has returned.
 */
#include "sdk/core/analytics/AnalyticsManager.h"

#include "engine/data/EnumWords.h"
#include "engine/data/Kinds.h"
#include "sdk/core/util/SDKLog.h"

namespace {

struct DummyAnalyticsPlatform : AnalyticsPlatformBase {
  AnalyticPlatform PlatformID() const override { return AnalyticPlatform::Dummy; }
  // Finishes at once, which empties the queue; otherwise up to 1000 calls would pile up for a
  // platform that does nothing with them.
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void LogGenericEventWithParams(const std::string&, const Params&) override { LogDummy(); }
};

}  // namespace

AnalyticsManager::AnalyticsManager(Engine::Loop& loop)
    : ManagerBase(loop, Brivanta::MarketingSDK::Core::ManagerInitializeTime::Consent) {
  for (const auto& kind : Engine::Kinds<AnalyticsPlatformBase>::All()) {
    SDKLog::Info("Creating analytics platform with name " + kind.Name);
    AddPlatform(kind.Make());
  }
  if (!_cachers.empty()) return;
  SDKLog::Info("Forcing AnalyticsManager to use Dummy platform, since there is no platform available.");
  AddPlatform(std::make_shared<DummyAnalyticsPlatform>());
}

void AnalyticsManager::AddPlatform(std::shared_ptr<AnalyticsPlatformBase> platform) {
  _cachers.push_back(std::make_unique<AnalyticsCacher>(std::move(platform)));
}

void AnalyticsManager::Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) {
  // Calls the platform directly, because Send would queue the call until the very initialization
  // it is meant to start.
  for (const auto& cacher : _cachers) Engine::Guarded([&] { cacher->Platform->Initialize(consentStatus); });
}

void AnalyticsManager::OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) {
  Send(&AnalyticsPlatformBase::DataSharableChanged, consentStatus);
}

void AnalyticsManager::OnApplicationPause(bool isPaused) { Send(&AnalyticsPlatformBase::OnApplicationPause, isPaused); }

void AnalyticsManager::LogGenericEvent(const std::string& key) {
  SDKLog::Info("Sending generic log event with key '" + key);
  Send(&AnalyticsPlatformBase::LogGenericEvent, key);
}

void AnalyticsManager::LogGenericEventWithParams(const std::string& key, const Params& params) {
  Send(&AnalyticsPlatformBase::LogGenericEventWithParams, key, params);
}

void AnalyticsManager::LogGenericEventWithParams(const std::string& key, AnalyticPlatform platform,
                                                 const Params& params) {
  // If the platform is not installed nothing matches, and the event is dropped without a log
  // entry.
  for (const auto& cacher : _cachers)
    if (cacher->Platform->PlatformID() == platform)
      cacher->Send([key, params](AnalyticsPlatformBase& each) { each.LogGenericEventWithParams(key, params); });
}

std::vector<std::pair<std::string, std::string>> AnalyticsManager::GetUserIdsEachPlatform() const {
  std::vector<std::pair<std::string, std::string>> ids;
  // An adapter that does not override UserId() is still listed, with an empty id.
  for (const auto& cacher : _cachers)
    ids.emplace_back(Engine::EnumName(cacher->Platform->PlatformID()), cacher->Platform->UserId());
  return ids;
}
