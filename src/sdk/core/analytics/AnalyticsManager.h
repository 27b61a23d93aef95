#pragma once
#include <memory>
#include <string>
#include <vector>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/analytics/AnalyticsCacher.h"

// Forwards generic analytics calls to every installed platform. Calls are queued until a platform is initialised.
class AnalyticsManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  using Params = AnalyticsPlatformBase::Params;

  explicit AnalyticsManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool isFirstSession,
                  Engine::DateTime firstSessionTime) override;
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override;
  void OnApplicationPause(bool isPaused) override;

  void AddPlatform(std::shared_ptr<AnalyticsPlatformBase> platform);

  // Calls any operation on all platforms: Send(&AnalyticsPlatformBase::LogRewardedAdShownEvent, event).
  template <class Operation, class... Values>
  void Send(Operation operation, Values... values) {
    const AnalyticsCacher::Call call = [=](AnalyticsPlatformBase& platform) { (platform.*operation)(values...); };
    for (const auto& cacher : _cachers) cacher->Send(call);
  }
  void LogGenericEvent(const std::string& key);
  void LogGenericEventWithParams(const std::string& key, const Params& params);  // to all platforms
  void LogGenericEventWithParams(const std::string& key, AnalyticPlatform platform, const Params& params);
  std::vector<std::pair<std::string, std::string>> GetUserIdsEachPlatform() const;  // name, user id

  Engine::Event<int> OnLevelUpdated;
  Engine::Event<std::string, std::string> OnABTestDataUpdated;  // testName, variantName

 private:
  std::vector<std::unique_ptr<AnalyticsCacher>> _cachers;
};
