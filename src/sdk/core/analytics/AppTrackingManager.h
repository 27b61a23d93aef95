#pragma once
#include <memory>

#include "sdk/core/ManagerBase.h"
#include "sdk/core/analytics/AppTrackingPlatformBase.h"

// How many ads the player has seen.
struct AppTrackingSave {
  static inline int InterstitialCount = 0, RewardedCount = 0, BannerCount = 0, AppOpenCount = 0;
  BOOST_DESCRIBE_CLASS(AppTrackingSave, (), (InterstitialCount, RewardedCount, BannerCount, AppOpenCount), (), ())
};

// Finds out where players come from, and tells that service what becomes of them.
class AppTrackingManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  using Params = AppTrackingPlatformBase::Params;

  explicit AppTrackingManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) override {
    _platform->Initialize(consentStatus);
  }
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    _platform->DataSharableChanged(consentStatus);
  }

  // Empty without a service.
  std::string GenerateInviteLink(const std::string& source, const Params& params = {});
  Engine::Event<std::string, std::string, std::string> OnInviteLinkGenerated;  // link, referenceToken, source
  const std::string& ReferrerId() const { return _referrerId; }  // who has invited the player; may be empty
  bool IsDeferredDeepLink() const { return _isDeferred; }        // the game had to be installed first

  std::string AppTrackingUserId() const { return _platform->AppTrackingUserId(); }
  std::optional<::AppTrackingConversionData> AppTrackingConversionData() {
    return _platform->AppTrackingConversionData();
  }
  void SetCustomerUserId(const std::string& userId) { _platform->SetCustomerUserId(userId); }

  void TrackEvent(const std::string& name, const std::optional<Params>& params = {}) {
    _platform->TrackEvent(name, params);
  }
  void TrackAdRevenueEvent(const AdEvent& ad, const AdInfo& earned) { _platform->TrackAdRevenueEvent(ad, earned); }
  void TrackAdImpression(AdType type);
  void TrackAdClick(AdType type);
  void TrackAdMissedOpportunity(AdType type);

 private:
  void OnDeepLink(const Params& params);
  void TrackToken(const std::string& token);

  std::shared_ptr<AppTrackingPlatformBase> _platform;
  std::string _referrerId;
  bool _isDeferred = false;
};
