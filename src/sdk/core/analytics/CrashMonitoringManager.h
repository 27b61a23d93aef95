#pragma once
#include <memory>
#include <string>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/PlatformBase.h"

// The base of the adapters for crash-reporting services.
class CrashMonitoringPlatformBase : public PlatformBase {
 public:
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
};

// Attaches the store name and the network reachability to crash reports.
class CrashMonitoringManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  explicit CrashMonitoringManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) override {
    _platform->Initialize(consentStatus);
  }
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    _platform->DataSharableChanged(consentStatus);
  }

 private:
  void OnPlatformReady();
  void UpdateReachabilityKey();

  std::shared_ptr<CrashMonitoringPlatformBase> _platform;
};
