#pragma once
#include <string>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/PlatformCalls.h"

BOOST_DEFINE_ENUM_CLASS(CrashesPlatform, Firebase, Dummy)

// The base of the adapters for crash-reporting services.
class CrashMonitoringPlatformBase : public PlatformBase {
 public:
  virtual CrashesPlatform PlatformID() const = 0;
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void SetUserId(const std::string& /*userId*/) {}
  virtual void LogCustomException(const std::string& /*message*/) {}  // one that the game has handled
  virtual void SetCustomKey(const std::string& /*key*/, const std::string& /*value*/) {}
  virtual void SetCustomLog(const std::string& /*message*/) {}  // a line of the next report
};

// Reports crashes and handled exceptions, with the store name and the network reachability.
class CrashMonitoringManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  explicit CrashMonitoringManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) override {
    _calls.Platform->Initialize(consentStatus);
  }
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    _calls.Platform->DataSharableChanged(consentStatus);
  }

  void SetUserId(const std::string& userId);
  void LogCustomException(const std::string& message);
  void SetCustomKey(const std::string& key, const std::string& value);
  void SetCustomLog(const std::string& message);

 private:
  void OnPlatformReady();
  void UpdateReachabilityKey();

  PlatformCalls<CrashMonitoringPlatformBase> _calls;
};
