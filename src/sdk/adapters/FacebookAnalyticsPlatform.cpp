#include "engine/data/Record.h"
#include "sdk/adapters/FacebookSDKController.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/analytics/AdEventTuples.h"

using namespace Brivanta::MarketingSDK::Core::Utilities::Analytics::Utils;

namespace {

// Sends generic, level and ad events to the social network.
class FacebookAnalyticsPlatform : public AnalyticsPlatformBase {
 public:
  AnalyticPlatform PlatformID() const override { return AnalyticPlatform::Facebook; }

  void Initialize(const UnifiedConsentStatus& consentStatus) override {
    if (Client().NeedsKeys() && Settings().SDKConfigs.FacebookAppId.empty())
      return SDKLog::Warning("Facebook, Facebook app id not set canceling initialization.");
    SDKLog::Info("Facebook, starting SDK initialize.");
    _consentStatus = consentStatus;
    FacebookSDKController::Initialize(consentStatus.dataSharable, {this, &FacebookAnalyticsPlatform::OnClientStarted});
  }
  void DataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    _consentStatus = consentStatus;
    if (FacebookSDKController::IsInitialized()) ApplyTrackingSettings();
  }
  void OnApplicationPause(bool isPaused) override {
    if (isPaused || !FacebookSDKController::IsInitialized()) return;
    SDKLog::Info("Facebook, SDK already initialized, calling Activate App.");
    Client().ActivateApp();
  }

  void LogGenericEvent(const std::string& key) override {
    Client().LogEvent(key, {}, {});
    SDKLog::Info("Facebook, log event with key '" + key + "' sent.");
  }
  void LogGenericEventWithValue(const std::string& key, float value, const Params& parameters) override {
    Client().LogEvent(key, value, parameters);
    SDKLog::Info(Engine::Format("Facebook, parametered log event with key '{0}' : value '{1}' sent.", key, value));
  }
  void LogGenericEventWithParams(const std::string& key, const Params& parameters) override {
    if (parameters.empty())
      return SDKLog::Error("Facebook, no parameters found to send with event, use LogGenericEvent instead.");
    Client().LogEvent(key, {}, parameters);
    SDKLog::Info("Facebook, parametered log event with key '" + key + "' sent.");
  }
  void LogLevelEvent(int levelProgressIndex, const std::string& levelId, const std::string& levelSessionId,
                     LevelStatus status, float time, const Params& parameters) override {
    Params all{{LevelProgressIndexKey, levelProgressIndex},
               {LevelIDKey, levelId},
               {LevelStatusKey, status},
               {LevelTimeKey, time},
               {LevelSessionIDKey, levelSessionId}};
    all.insert(all.end(), parameters.begin(), parameters.end());
    LogGenericEventWithParams(LevelEventKey, all);
  }

  void LogBannerAdLoadRequestedEvent(Text, Text) override { LogGenericEvent("BannerAdLoadRequested"); }
  void LogBannerAdLoadedEvent(Text, Text) override { LogGenericEvent("BannerAdLoaded"); }
  void LogBannerAdShownEvent(Text, Text) override { LogGenericEvent("BannerAdShown"); }
  void LogBannerAdClickedEvent(Text, Text) override { LogGenericEvent("BannerAdClicked"); }

  void LogInterstitialAdLoadRequestedEvent() override { LogGenericEvent("interstitial_ad_load_requested"); }
  void LogInterstitialAdLoadedSuccessEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogInterstitialAdLoadedFailEvent(const AdErrorEvent& ad) override { Log(ad); }
  void LogInterstitialAdShownEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogInterstitialAdOpenedEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogInterstitialAdShowFailedEvent(const AdErrorEvent& ad) override { Log(ad); }
  void LogInterstitialAdClickedEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogInterstitialClosedSuccessEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogInterstitialClosedFailEvent(const AdErrorEvent& ad) override { Log(ad); }

  void LogRewardedAdLoadRequestedEvent() override { LogGenericEvent("rewarded_ad_load_requested"); }
  void LogRewardedAdLoadedSuccessEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogRewardedAdLoadedFailEvent(const AdErrorEvent& ad) override { Log(ad); }
  void LogRewardedAdShownEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogRewardedAdOpenedEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogRewardedAdShowFailedEvent(const AdErrorEvent& ad) override { Log(ad); }
  void LogRewardedAdClickedEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogRewardedAdClosedSuccessEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogRewardedAdClosedFailEvent(const AdErrorEvent& ad) override { Log(ad); }
  void LogRewardedAdRewardEarnedEvent(const AdSuccessEvent& ad) override { Log(ad); }

  void LogAppOpenAdLoadRequestedEvent() override { LogGenericEvent("appopen_ad_load_requested"); }
  void LogAppOpenAdLoadedSuccessEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogAppOpenAdLoadedFailEvent(const AdErrorEvent& ad) override { Log(ad); }
  void LogAppOpenAdShownEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogAppOpenAdOpenedEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogAppOpenAdShowFailedEvent(const AdErrorEvent& ad) override { Log(ad); }
  void LogAppOpenAdClickedEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogAppOpenAdClosedSuccessEvent(const AdSuccessEvent& ad) override { Log(ad); }
  void LogAppOpenAdClosedFailEvent(const AdErrorEvent& ad) override { Log(ad); }

  void LogNativeAdImpressionEarned(Text platformId, Text channel) override {
    LogGenericEventWithParams("NativeAdImpressionEarned",
                              {{"NativeAdChannel", channel}, {"NativeAdPlatformId", platformId}});
  }
  void LogNativeAdPlaybackStarted(Text platformId, Text channel) override {
    LogGenericEventWithParams("NativeAdPlaybackStarted",
                              {{"NativeAdChannel", channel}, {"NativeAdPlatformId", platformId}});
  }
  void LogNativeAdReady(Text platformId) override {
    LogGenericEventWithParams("NativeAdReady", {{"NativeAdPlatformId", platformId}});
  }
  void LogNativeAdFailed(Text platformId, Text message) override {
    LogGenericEventWithParams("NativeAdFail", {{"NativeAdFailReason", message}, {"NativeAdPlatformId", platformId}});
  }

 private:
  static FacebookClient& Client() { return FacebookSDKController::Client(); }

  void OnClientStarted(bool isInitialized) {
    if (!isInitialized) return SDKLog::Error("Facebook, failed to initialize SDK.");
    ApplyTrackingSettings();
    Client().ActivateApp();
    SDKLog::Info("Facebook, SDK initialized.");
    InitializeFinished();
  }

  void Log(const AdSuccessEvent& ad) { LogGenericEventWithParams(ad.AdEventName, CreateAdSuccessEventTuple(ad)); }
  void Log(const AdErrorEvent& ad) { LogGenericEventWithParams(ad.AdEventName, CreateAdErrorEventTuple(ad)); }

  void ApplyTrackingSettings() {
    const ATTStatus status = _consentStatus.attConsentStatus;
    Client().SetAutomaticEvents(_consentStatus.dataSharable);
    Client().SetAdvertiserIdCollection(_consentStatus.dataSharable);
    Client().SetAdvertiserTracking(status == ATTStatus::Authorized || status == ATTStatus::NotAvailable);
  }

  UnifiedConsentStatus _consentStatus;
};

const Engine::RegisterKind<AnalyticsPlatformBase, FacebookAnalyticsPlatform> facebookAnalytics("Facebook");

}  // namespace
