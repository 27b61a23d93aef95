#pragma once
#include <map>
#include <optional>

#include "sdk/core/PlatformBase.h"
#include "sdk/core/analytics/AdRecords.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

BOOST_DEFINE_ENUM_CLASS(AppTrackingPlatform, Appsflyer, Adjust, Unknown)
BOOST_DEFINE_ENUM_CLASS(AdMediationPlatform, ApplovinMax, IronSource, Unknown)

// The campaign that has brought the player.
struct AppTrackingConversionData {
  std::string Id, Name, NetworkName, CampaignName, AdSetName, AdName;
  bool IsOrganic = false;
};

// A service that finds out where players come from.
class AppTrackingPlatformBase : public PlatformBase {
 public:
  using Params = std::map<std::string, std::string>;

  virtual std::string PlatformID() const = 0;
  virtual std::string AppTrackingUserId() const { return {}; }
  virtual std::optional<::AppTrackingConversionData> AppTrackingConversionData() { return {}; }
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void SetCustomerUserId(const std::string& /*userId*/) {}

  // Empty when it makes none.
  virtual std::string GenerateInviteLink(const Params& /*params*/, std::string& /*referenceToken*/) { return {}; }
  virtual Params DeepLinkParamsDictionary() const { return {}; }
  virtual std::string DeepLinkReferrerIdKey() const { return {}; }
  virtual std::string DeferredIdKey() const { return {}; }
  Engine::Event<Params> OnDeepLinkReceived;

  virtual void TrackEvent(const std::string& eventToken, const std::optional<Params>& params) = 0;
  virtual void TrackAdRevenueEvent(const AdEvent& /*ad*/, const AdInfo& /*earned*/) {}
  // The player has seen so many of this kind by now: told at every fifth, of banners at every fifteenth.
  virtual void TrackAdCountEvent(AdType /*type*/, int /*count*/) {}

  // The service's own words for events; one without a word is not sent.
  std::string InterstitialClickEventToken, InterstitialImpressionEventToken, InterstitialMissedOpportunityEventToken,
      RewardedImpressionEventToken, RewardedMissedOpportunityEventToken, BannerImpressionEventToken,
      AppOpenImpressionEventToken, AppOpenMissedOpportunityEventToken, AppOpenClickEventToken, IAPEventToken;

 protected:
  void DeepLinkReceived() { OnDeepLinkReceived.Raise(DeepLinkParamsDictionary()); }
};
