#pragma once
#include <map>
#include <memory>
#include <string>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/PlatformBase.h"
#include "sdk/core/analytics/AdRecords.h"

// An adapter for an ad service.
class AdPlatformBase : public PlatformBase {
 public:
  virtual std::string PlatformId() const = 0;
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  // Calls `done` once with whether the ad was watched to the end.
  virtual void ShowRewarded(const Engine::Action<bool>& done, const std::string& origin, const std::string& screen) = 0;
  Engine::Event<> OnRewardedStarted;  // an ad is on the screen

  // Facts about the player by which the service may choose its ads.
  using Tags = std::map<std::string, std::string>;
  virtual void SetTargetingTags(const Tags& /*tags*/) {}
};

namespace Brivanta::MarketingSDK::Core::Ads {

// Shows rewarded ads, tells the caller whether they were watched to the end, and reports them to analytics.
class AdManager : public ManagerBase {
 public:
  explicit AdManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) override {
    _platform->Initialize(consentStatus);
  }
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override;

  // The callback receives whether the ad was watched to the end.
  void ShowRewarded(const Engine::Action<bool>& callback, const std::string& origin, const std::string& screen = {});
  Engine::Event<> OnRewardedShowed, OnInitializeFinished;
  std::string PlatformId() const { return _platform->PlatformId(); }
  // The service learns the tags only while the player's data may be shared.
  void SetTargetingTags(const AdPlatformBase::Tags& tags);

 private:
  void OnRewardedStarted();
  void OnRewardedEnded(bool isWatched);
  AdSuccessEvent RewardedStep(const char* name) const;

  std::shared_ptr<AdPlatformBase> _platform;
  AdPlatformBase::Tags _tags;
  std::string _rewardedOrigin, _rewardedScreen;  // of the ad that was requested last
  bool _hasRewardedStarted = false;
};

}  // namespace Brivanta::MarketingSDK::Core::Ads
