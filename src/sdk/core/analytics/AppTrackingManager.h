#pragma once
#include "sdk/core/ManagerBase.h"
#include "sdk/core/PlatformCalls.h"
#include "sdk/core/analytics/AppTrackingPlatformBase.h"

// The saved number of ad impressions of each type.
struct AppTrackingSave {
  static inline int InterstitialCount = 0, RewardedCount = 0, BannerCount = 0, AppOpenCount = 0;
  BOOST_DESCRIBE_CLASS(AppTrackingSave, (), (InterstitialCount, RewardedCount, BannerCount, AppOpenCount), (), ())
};

// Manages the attribution service: invite links, deep links and the tracking of events and ads.
class AppTrackingManager : public Brivanta::MarketingSDK::Core::ManagerBase {
 public:
  using Params = AppTrackingPlatformBase::Params;

  explicit AppTrackingManager(Engine::Loop& loop);
  void Initialize(const UnifiedConsentStatus& consentStatus, bool, Engine::DateTime) override {
    _calls.Platform->Initialize(consentStatus);
  }
  void OnDataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    _calls.Platform->DataSharableChanged(consentStatus);
  }

  // Returns an empty string when no attribution module is installed.
  std::string GenerateInviteLink(const std::string& source, const Params& params = {});
  Engine::Event<std::string, std::string, std::string> OnInviteLinkGenerated;  // link, referenceToken, source
  const std::string& ReferrerId() const { return _referrerId; }                // the inviting user; may be empty
  bool IsDeferredDeepLink() const { return _isDeferred; }                      // the link was opened before the install

  std::string AppTrackingUserId() const { return _calls.Platform->AppTrackingUserId(); }
  std::optional<::AppTrackingConversionData> AppTrackingConversionData() {
    return _calls.Platform->AppTrackingConversionData();
  }
  void SetCustomerUserId(const std::string& userId);

  void TrackEvent(const std::string& name, const std::optional<Params>& params = {});
  void TrackAdRevenueEvent(const AdEvent& ad, const AdInfo& revenue);
  void TrackPurchaseRevenueEvent(const std::string& productId, float price, const std::string& currency);
  void TrackAdImpression(AdType type);
  void TrackAdClick(AdType type);
  void TrackAdMissedOpportunity(AdType type);

 private:
  void OnDeepLink(const Params& params);

  PlatformCalls<AppTrackingPlatformBase> _calls;
  std::string _referrerId;
  bool _isDeferred = false;
};
