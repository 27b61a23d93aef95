#include "sdk/core/analytics/CrashMonitoringManager.h"

#include "sdk/core/MarketingSDK.h"
#include "sdk/core/Modules.h"
#include "sdk/core/NetworkWatch.h"
#include "sdk/core/util/DeviceUtils.h"

using namespace Brivanta::MarketingSDK::Core;

namespace {

// STAND-IN: no adapter for a crash report service exists yet, so this fallback is always used.
struct DummyCrashMonitoringPlatform : CrashMonitoringPlatformBase {
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void SetCustomKey(const std::string&, const std::string&) override { LogDummy(); }
};

const char* ReachabilityName(Engine::Reachability reachability) {
  switch (reachability) {
    case Engine::Reachability::None: return "NoInternet";
    case Engine::Reachability::CarrierData: return "Carrier";
    case Engine::Reachability::LocalNetwork: return "Wifi";
  }
  return "Unknown";
}

}  // namespace

CrashMonitoringManager::CrashMonitoringManager(Engine::Loop& loop)
    : ManagerBase(loop, ManagerInitializeTime::Consent),
      _platform(
          GenericUtilities::CreateInstanceFromTypeName<CrashMonitoringPlatformBase, DummyCrashMonitoringPlatform>()) {
  _platform->OnInitializeFinished.Add(this, &CrashMonitoringManager::OnPlatformReady);
}

void CrashMonitoringManager::OnPlatformReady() {
  UpdateReachabilityKey();
  _platform->SetCustomKey("StoreName", DeviceUtils::StoreName);
  MarketingSDK::OnNetworkReachabilityChanged.Add(this, &CrashMonitoringManager::UpdateReachabilityKey);
}

void CrashMonitoringManager::UpdateReachabilityKey() {
  _platform->SetCustomKey("NetworkReachability", ReachabilityName(Owner.Get<NetworkWatch>().Reachability()));
}
