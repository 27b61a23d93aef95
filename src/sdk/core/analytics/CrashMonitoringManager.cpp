/*
 * Keeps the crash-reporting adapter in _calls supplied with context and passes on handled
 * exceptions and log lines. Once the adapter reports that it is initialised, OnPlatformReady sends
 * the reachability, store name and user id, then subscribes to later changes of the id and the
 * network. These updates share the public setters, which go through _calls.Send with lambdas that
 * copy their texts.
 */
#include "sdk/core/analytics/CrashMonitoringManager.h"

#include "sdk/core/MarketingSDK.h"
#include "sdk/core/Modules.h"
#include "sdk/core/NetworkWatch.h"
#include "sdk/core/util/DeviceUtils.h"
#include "sdk/core/util/UserUtils.h"

using namespace Brivanta::MarketingSDK::Core;

namespace {

struct DummyCrashMonitoringPlatform : CrashMonitoringPlatformBase {
  CrashesPlatform PlatformID() const override { return CrashesPlatform::Dummy; }
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void LogCustomException(const std::string&) override { LogDummy(); }
};

const char* ReachabilityName(Engine::Reachability reachability) {
  switch (reachability) {
    case Engine::Reachability::None: return "NoInternet";
    case Engine::Reachability::CarrierData: return "Carrier";
    case Engine::Reachability::LocalNetwork: return "Wifi";
  }
  // Reached only by a value outside the named cases. The switch has no default.
  return "Unknown";
}

}  // namespace

CrashMonitoringManager::CrashMonitoringManager(Engine::Loop& loop)
    : ManagerBase(loop, ManagerInitializeTime::Consent),
      _calls(
          GenericUtilities::CreateInstanceFromTypeName<CrashMonitoringPlatformBase, DummyCrashMonitoringPlatform>()) {
  // Subscribed here because an adapter may finish inside Initialize, as the dummy does, and a
  // later subscription would miss that.
  _calls.Platform->OnInitializeFinished.Add(this, &CrashMonitoringManager::OnPlatformReady);
}

void CrashMonitoringManager::OnPlatformReady() {
  UpdateReachabilityKey();
  SetCustomKey("StoreName", DeviceUtils::StoreName);
  // The lambda reads the id each time it runs, so one action serves the first report and both
  // change events. It is called once by hand because the events tell only of later changes.
  const Engine::Action<> setUserId(this, [this] { SetUserId(UserUtils::UserId()); });
  setUserId();
  UserUtils::OnUserIdChangedTempToConstant.Add(setUserId);
  UserUtils::OnConstantUserIdChanged.Add(setUserId);
  MarketingSDK::OnNetworkReachabilityChanged.Add(this, &CrashMonitoringManager::UpdateReachabilityKey);
}

void CrashMonitoringManager::UpdateReachabilityKey() {
  // Reads the current state from NetworkWatch instead of taking it as an argument, so the same
  // method serves the first report and the change event.
  SetCustomKey("NetworkReachability", ReachabilityName(Owner.Get<NetworkWatch>().Reachability()));
}

void CrashMonitoringManager::SetUserId(const std::string& userId) {
  _calls.Send([=](CrashMonitoringPlatformBase& platform) { platform.SetUserId(userId); });
}

void CrashMonitoringManager::LogCustomException(const std::string& message) {
  _calls.Send([=](CrashMonitoringPlatformBase& platform) { platform.LogCustomException(message); });
}

void CrashMonitoringManager::SetCustomKey(const std::string& key, const std::string& value) {
  _calls.Send([=](CrashMonitoringPlatformBase& platform) { platform.SetCustomKey(key, value); });
}

void CrashMonitoringManager::SetCustomLog(const std::string& message) {
  _calls.Send([=](CrashMonitoringPlatformBase& platform) { platform.SetCustomLog(message); });
}
