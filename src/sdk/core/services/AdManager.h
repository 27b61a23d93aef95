#pragma once
#include <memory>
#include <string>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/PlatformBase.h"

// An adapter for an ad service.
class AdPlatformBase : public PlatformBase {
 public:
  virtual std::string PlatformId() const = 0;
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  // Calls `done` once with whether the ad was watched to the end.
  virtual void ShowRewarded(const Engine::Action<bool>& done, const std::string& origin, const std::string& screen) = 0;
};

namespace Brivanta::MarketingSDK::Core::Ads {

// Shows rewarded ads and reports whether they were watched to the end.
class AdManager : public ManagerBase {
 public:
  explicit AdManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) override {
    _platform->Initialize(consentStatus);
  }
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    _platform->DataSharableChanged(consentStatus);
  }

  // The callback receives whether the ad was watched to the end.
  void ShowRewarded(const Engine::Action<bool>& callback, const std::string& origin, const std::string& screen = {});
  Engine::Event<> OnRewardedShowed, OnInitializeFinished;
  std::string PlatformId() const { return _platform->PlatformId(); }

 private:
  std::shared_ptr<AdPlatformBase> _platform;
};

}  // namespace Brivanta::MarketingSDK::Core::Ads
