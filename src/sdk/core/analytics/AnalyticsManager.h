#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"

// Hands events to the services that want them. What comes before a service is ready waits for it.
class AnalyticsManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  using Params = AnalyticsPlatformBase::Params;

  explicit AnalyticsManager(Engine::Loop& loop)
      : ManagerBase(loop, Brivanta::MarketingSDK::Core::ManagerInitializeTime::Consent) {}
  void Initialize(const UnifiedConsentStatus& consentStatus, bool isFirstSession,
                  Engine::DateTime firstSessionTime) override;
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override;

  void AddPlatform(std::unique_ptr<AnalyticsPlatformBase> platform);

  void LogGenericEvent(const std::string& key);
  void LogGenericEventWithParams(const std::string& key, const Params& params);  // to all
  void LogGenericEventWithParams(const std::string& key, AnalyticPlatform platform, const Params& params);
  std::vector<std::pair<std::string, std::string>> GetUserIdsEachPlatform() const;  // name, user id

  Engine::Event<int> OnLevelUpdated;
  Engine::Event<std::string, std::string> OnABTestDataUpdated;  // testName, variantName

 private:
  using Call = std::function<void(AnalyticsPlatformBase&)>;
  struct Installed {
    std::unique_ptr<AnalyticsPlatformBase> Platform;
    std::vector<Call> Waiting;
  };
  static constexpr std::size_t MostWaiting = 1000;

  void Send(Installed& installed, const Call& call);
  void SendToAll(const Call& call);

  std::vector<std::unique_ptr<Installed>> _installed;
};
