#pragma once
#include <map>
#include <optional>

#include "sdk/core/PlatformBase.h"
#include "sdk/core/analytics/AdRecords.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

BOOST_DEFINE_ENUM_CLASS(AppTrackingPlatform, Appsflyer, Adjust, Unknown)

// The ad campaign that led to the install.
struct AppTrackingConversionData {
  std::string Id, Name, NetworkName, CampaignName, AdSetName, AdName;
  bool IsOrganic = false;
  BOOST_DESCRIBE_CLASS(AppTrackingConversionData, (),
                       (Id, Name, NetworkName, CampaignName, AdSetName, AdName, IsOrganic), (), ())
};

// The base of the adapters for attribution services.
class AppTrackingPlatformBase : public PlatformBase {
 public:
  using Params = std::map<std::string, std::string>;

  virtual std::string PlatformID() const = 0;
  virtual std::string AppTrackingUserId() const { return {}; }
  virtual std::optional<::AppTrackingConversionData> AppTrackingConversionData() { return {}; }
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void SetCustomerUserId(const std::string& /*userId*/) {}

  // Returns an empty string when the service has no invite links.
  virtual std::string GenerateInviteLink(const Params& /*params*/, std::string& /*referenceToken*/) { return {}; }
  virtual Params DeepLinkParamsDictionary() const { return {}; }
  virtual std::string DeepLinkReferrerIdKey() const { return {}; }
  virtual std::string DeferredIdKey() const { return {}; }
  Engine::Event<Params> OnDeepLinkReceived;

  virtual void TrackEvent(const std::string& eventToken, const std::optional<Params>& params) = 0;
  virtual void TrackAdRevenueEvent(const AdEvent& /*ad*/, const AdInfo& /*revenue*/) {}
  // For a service that does not hear of purchases from the device's store itself.
  virtual void TrackPurchaseRevenueEvent(const std::string& /*productId*/, float /*price*/,
                                         const std::string& /*currency*/) {}
  virtual void UpdateConversionValue(int /*value*/) {}

  // Milestones of ads. The fifth and fifteenth ones tell the total number of impressions.
  virtual void TrackInterstitialClickEvent() { TrackToken(InterstitialClickEventToken); }
  virtual void TrackInterstitialImpressionEvent() { TrackToken(InterstitialImpressionEventToken); }
  virtual void TrackInterstitialFifthEvent(int /*count*/) {}
  virtual void TrackInterstitialMissedOpportunityEvent() { TrackToken(InterstitialMissedOpportunityEventToken); }
  virtual void TrackRewardedImpressionEvent() { TrackToken(RewardedImpressionEventToken); }
  virtual void TrackRewardedFifthEvent(int /*count*/) {}
  virtual void TrackRewardedMissedOpportunityEvent() { TrackToken(RewardedMissedOpportunityEventToken); }
  virtual void TrackBannerImpressionEvent() { TrackToken(BannerImpressionEventToken); }
  virtual void TrackBannerFifteenthEvent(int /*count*/) {}
  virtual void TrackAppOpenImpressionEvent() { TrackToken(AppOpenImpressionEventToken); }
  virtual void TrackAppOpenFifthEvent(int /*count*/) {}
  virtual void TrackAppOpenMissedOpportunityEvent() { TrackToken(AppOpenMissedOpportunityEventToken); }
  virtual void TrackAppOpenClickEvent() { TrackToken(AppOpenClickEventToken); }

  // The service's tokens for events. An event with an empty token is not sent.
  std::string InterstitialClickEventToken, InterstitialImpressionEventToken, InterstitialMissedOpportunityEventToken,
      RewardedImpressionEventToken, RewardedMissedOpportunityEventToken, BannerImpressionEventToken,
      AppOpenImpressionEventToken, AppOpenMissedOpportunityEventToken, AppOpenClickEventToken, IAPEventToken;

 protected:
  void TrackToken(const std::string& token) {
    if (!token.empty()) TrackEvent(token, {});
  }
  void DeepLinkReceived() { OnDeepLinkReceived.Raise(DeepLinkParamsDictionary()); }
};
