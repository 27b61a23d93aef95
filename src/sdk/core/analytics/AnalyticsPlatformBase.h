/*
 * Defines what an analytics adapter can be asked to log; PlatformID and Initialize are the only
 * functions it must provide. AnalyticsManager calls Initialize directly and holds back the calls
 * it sends until the adapter reports itself initialized through InitializeFinished(), which also
 * releases the queue. Generic and native ad events end by default in LogGenericEventWithParams, so
 * overriding that one function covers them. Level, purchase and other ad events do nothing until
 * the adapter overrides their functions.
 */
#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "sdk/core/PlatformBase.h"
#include "sdk/core/analytics/AdLogs.h"
#include "sdk/core/analytics/AnalyticsValue.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"

BOOST_DEFINE_ENUM_CLASS(AnalyticPlatform, Facebook, Firebase, GameAnalytics, Tallymetric, Dummy, AnalyticsCacher)
BOOST_DEFINE_ENUM_CLASS(LevelStatus, Fail, Success, Start, Skip, Retry, Halt)

namespace Brivanta::MarketingSDK::Core::IAP {
// A declaration is enough because LogPurchaseEvent takes both by reference; an adapter that reads
// their fields needs the definitions.
struct IAPProductData;
struct ProductInfo;
}  // namespace Brivanta::MarketingSDK::Core::IAP

// The base of the adapters for analytics services.
class AnalyticsPlatformBase : public PlatformBase, public AdLogs {
 public:
  using Params = std::vector<std::pair<std::string, AnalyticsValue>>;

  // LevelEventParams writes the keys from LevelProgressIndexKey to LevelSessionIDKey, so changing
  // one renames the parameter for every adapter that uses it.
  static constexpr const char *LevelEventKey = "LevelEvent", *LevelProgressIndexKey = "LevelProgressIndex",
                              *LevelIDKey = "LevelID", *LevelStatusKey = "LevelStatus", *LevelTimeKey = "LevelTime",
                              *LevelSessionIDKey = "LevelSessionID",
                              *InterstitialMissedOpportunityKey = "InterstitialMissedOpportunity",
                              *RewardedMissedOpportunityKey = "RewardedMissedOpportunity",
                              *AppOpenAdMissedOpportunityKey = "AppOpenAdMissedOpportunity";

  // AnalyticsManager compares this to address a single platform, and lists its name beside the
  // user id.
  virtual AnalyticPlatform PlatformID() const = 0;
  virtual std::string UserId() const { return {}; }
  virtual void Initialize(const UnifiedConsentStatus& consentStatus) = 0;
  virtual void DataSharableChanged(const UnifiedConsentStatus& /*consentStatus*/) {}
  virtual void OnApplicationPause(bool /*isPaused*/) {}
  virtual void SetUserId(const std::string& /*userId*/) {}
  virtual void SetUserProperty(const std::string& /*propertyName*/, const std::string& /*value*/) {}
  virtual void LogGenericEvent(const std::string& key) { LogGenericEventWithParams(key, {}); }
  // The default drops the value and logs the rest. An adapter whose service takes a value
  // overrides this.
  virtual void LogGenericEventWithValue(const std::string& key, float /*value*/, const Params& params) {
    LogGenericEventWithParams(key, params);
  }
  virtual void LogGenericEventWithParams(const std::string& /*key*/, const Params& /*params*/) {}
  virtual void LogLevelEvent(int /*levelProgressIndex*/, const std::string& /*levelId*/,
                             const std::string& /*levelSessionId*/, LevelStatus /*status*/,
                             std::optional<float> /*time*/, const std::optional<Params>& /*params*/) {}
  virtual void LogPurchaseEvent(const Brivanta::MarketingSDK::Core::IAP::IAPProductData& /*product*/,
                                const Brivanta::MarketingSDK::Core::IAP::ProductInfo& /*inStore*/,
                                const std::string& /*receipt*/, const std::string& /*gameScreen*/) {}

  void LogNativeAdImpressionEarned(Text platformId, Text channelName) override {
    LogGenericEventWithParams("NativeAdImpressionEarned",
                              {{"NativeAdChannel", channelName}, {"NativeAdPlatformId", platformId}});
  }
  void LogNativeAdPlaybackStarted(Text platformId, Text channelName) override {
    LogGenericEventWithParams("NativeAdPlaybackStarted",
                              {{"NativeAdChannel", channelName}, {"NativeAdPlatformId", platformId}});
  }
  void LogNativeAdReady(Text platformId) override {
    LogGenericEventWithParams("NativeAdReady", {{"NativeAdPlatformId", platformId}});
  }
  void LogNativeAdFailed(Text platformId, Text message) override {
    LogGenericEventWithParams("NativeAdFail", {{"NativeAdFailReason", message}, {"NativeAdPlatformId", platformId}});
  }

 protected:
  // Every type other than Interstitial and Rewarded gets the app-open name, Banner and Offerwall
  // too. AdLogs calls LogAdRequest just for interstitial, rewarded and app-open ads, so pass no
  // other type here.
  static const char* AdRequestEvent(AdType type) {
    return type == AdType::Interstitial ? "interstitial_ad_load_requested"
           : type == AdType::Rewarded   ? "rewarded_ad_load_requested"
                                        : "appopen_ad_load_requested";
  }

  // The parameters of a level event: its own values, then those of the caller.
  static Params LevelEventParams(int levelProgressIndex, const std::string& levelId, const std::string& levelSessionId,
                                 AnalyticsValue status, std::optional<float> time, const std::optional<Params>& more) {
    // A missing time is written as 0. The status comes as an AnalyticsValue, so the adapter
    // decides how to express it.
    Params params{{LevelProgressIndexKey, levelProgressIndex},
                  {LevelIDKey, levelId},
                  {LevelStatusKey, std::move(status)},
                  {LevelTimeKey, time.value_or(0)},
                  {LevelSessionIDKey, levelSessionId}};
    // Appended without a check for duplicates: with two extra parameters the result has seven
    // entries, and a LevelID among them stands beside the first one, not in place of it.
    if (more) params.insert(params.end(), more->begin(), more->end());
    return params;
  }
};
