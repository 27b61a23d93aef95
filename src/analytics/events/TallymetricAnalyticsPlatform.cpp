#include "analytics/service/TallymetricAdapter.h"
#include "engine/data/EnumWords.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"
#include "sdk/core/analytics/records/LogData.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/util/UserUtils.h"
#include "sdk/core/util/Utils.h"

using Brivanta::MarketingSDK::Core::Utilities::Utils::ToSnakeCase;

namespace {

constexpr const char* RevenueCurrency = "usd";

// Banners and audio ads may have no screen or origin to be named after.
std::string AdNameOf(const std::string& place) { return place.empty() ? "default" : ToSnakeCase(place); }

// Turns the SDK's generic analytics calls into Tallymetric events.
class TallymetricAnalyticsPlatform : public AnalyticsPlatformBase {
 public:
  AnalyticPlatform PlatformID() const override { return AnalyticPlatform::Tallymetric; }
  std::string UserId() const override { return UserUtils::UserId(); }
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }

  void LogLevelEvent(int levelProgressIndex, Text levelId, Text levelSessionId, LevelStatus status, float time,
                     const Params&) override {
    TallymetricAdapter::SendLevelEvent(levelProgressIndex, status, levelId, levelSessionId, time);
  }
  void LogPurchaseEvent(const Brivanta::MarketingSDK::Core::IAP::IAPProductData& product,
                        const Brivanta::MarketingSDK::Core::IAP::ProductInfo& inStore, const std::string& receipt,
                        const std::string& gameScreen) override {
    MarketingSDK::Tallymetric().SendIAPEvent(product.name, inStore.id, Engine::EnumName(product.productType),
                                             product.iapKey.usdPrice, receipt, inStore.meta.currencyCode,
                                             inStore.meta.price, std::nullopt, gameScreen);
  }

  void LogBannerAdImpressionEvent(Text, Text, Text gameScreen, const AdInfo& info) override {
    SendImpression(AdNameOf(gameScreen), AdType::Banner, info, ToSnakeCase(gameScreen));
  }

  void LogInterstitialAdLoadRequestedEvent() override { SendRequest("interstitial_ad_load_requested"); }
  void LogInterstitialAdLoadedSuccessEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogInterstitialAdLoadedFailEvent(const AdErrorEvent& ad) override { SendError(ad); }
  void LogInterstitialAdShownEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogInterstitialAdOpenedEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogInterstitialAdShowFailedEvent(const AdErrorEvent& ad) override { SendError(ad); }
  void LogInterstitialAdClickedEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogInterstitialClosedSuccessEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogInterstitialClosedFailEvent(const AdErrorEvent& ad) override { SendError(ad); }
  void LogInterstitialAdImpressionEvent(const AdSuccessEvent& ad, const AdInfo& info) override {
    SendImpression(ad.AdName, AdType::Interstitial, info, ad.ScreenName);
  }
  void LogInterstitialAdImpressionSuccessEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }

  void LogRewardedAdLoadRequestedEvent() override { SendRequest("rewarded_ad_load_requested"); }
  void LogRewardedAdLoadedSuccessEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogRewardedAdLoadedFailEvent(const AdErrorEvent& ad) override { SendError(ad); }
  void LogRewardedAdShownEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogRewardedAdOpenedEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogRewardedAdShowFailedEvent(const AdErrorEvent& ad) override { SendError(ad); }
  void LogRewardedAdClickedEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogRewardedAdClosedSuccessEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogRewardedAdClosedFailEvent(const AdErrorEvent& ad) override { SendError(ad); }
  void LogRewardedAdRewardEarnedEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogRewardedAdImpressionEvent(const AdSuccessEvent& ad, const AdInfo& info) override {
    SendImpression(ad.AdName, AdType::Rewarded, info, ad.ScreenName);
  }
  void LogRewardedAdImpressionSuccessEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }

  void LogAppOpenAdLoadRequestedEvent() override { SendRequest("appopen_ad_load_requested"); }
  void LogAppOpenAdLoadedSuccessEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogAppOpenAdLoadedFailEvent(const AdErrorEvent& ad) override { SendError(ad); }
  void LogAppOpenAdShownEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogAppOpenAdOpenedEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogAppOpenAdShowFailedEvent(const AdErrorEvent& ad) override { SendError(ad); }
  void LogAppOpenAdClickedEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogAppOpenAdClosedSuccessEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }
  void LogAppOpenAdClosedFailEvent(const AdErrorEvent& ad) override { SendError(ad); }
  void LogAppOpenAdImpressionEvent(const AdSuccessEvent& ad, const AdInfo& info) override {
    SendImpression(ad.AdName, AdType::AppOpen, info, ad.ScreenName);
  }
  void LogAppOpenAdImpressionSuccessEvent(const AdSuccessEvent& ad) override { SendSuccess(ad); }

  void LogAudioAdMissedOpportunityEvent(const AudioAd& ad, Text reason) override {
    MarketingSDK::Tallymetric().SendAudioAdMissedOpportunityEvent(
        "audio_ad_missed", TallymetricData::AudioAdMissedOpportunityMessageData(ad.origin, ad.adType, ad.network,
                                                                                ad.placementId, ad.gameScreen, reason));
  }
  void LogAudioAdCompletedSuccess(const AudioAd& ad, const AudioAdInfo& info) override {
    SendLog("audio_ad_success", TallymetricData::AdImpressionReadyMessageData(
                                    AdNameOf(ad.origin), ad.adType, std::max(info.EstimatedRevenue, 0.0f),
                                    RevenueCurrency, ad.network, ad.placementId, ToSnakeCase(ad.gameScreen)));
  }
  void LogAudioAdCompletedFail(const AudioAd& ad, AudioAdPlaybackResult result, const AudioAdInfo&) override {
    // The service knows failed audio ads only as rewarded ones.
    MarketingSDK::Tallymetric().SendAdErrorEvent(
        "audio_ad_error",
        TallymetricData::AdErrorMessageData(ToSnakeCase(Engine::EnumName(result)), static_cast<std::int64_t>(result),
                                            AdType::Rewarded, ToSnakeCase(ad.origin), {}, {}, {}));
  }

 private:
  static void SendLog(const char* logType, const auto&... message) {
    MarketingSDK::Tallymetric().SendEvent(TallymetricData::LogData(logType, message...));
  }
  static void SendRequest(const char* logType) { SendLog(logType); }
  static void SendSuccess(const AdSuccessEvent& ad) {
    SendLog("ad_success", TallymetricData::AdSuccessMessageData(ad.AdEventName, ad.AdType, ad.AdName, ad.ScreenName,
                                                                ad.Cpm.value_or(0), ad.CpmCurrency, ad.Network,
                                                                ad.InstanceId, ad.InstanceName));
  }
  static void SendError(const AdErrorEvent& ad) {
    MarketingSDK::Tallymetric().SendAdErrorEvent(
        "ad_error", TallymetricData::AdErrorMessageData(ad.AdEventName, ad.AdErrorCode, ad.AdType, ad.AdName,
                                                        ad.Network, ad.InstanceId, ad.InstanceName));
  }
  static void SendImpression(const std::string& adName, AdType type, const AdInfo& info, const std::string& screen) {
    MarketingSDK::Tallymetric().SendAdImpressionEvent(adName, type, std::max(info.Revenue, 0.0), RevenueCurrency,
                                                      info.NetworkName, info.Placement, screen);
  }
};

const Engine::RegisterKind<AnalyticsPlatformBase, TallymetricAnalyticsPlatform> tallymetricModule("Tallymetric");

}  // namespace
