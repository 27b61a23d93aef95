/*
 * Receives the SDK's generic analytics calls and passes them on as Tallymetric events. Level
 * progress goes through TallymetricAdapter, while purchases and ads go straight to the Tallymetric
 * manager. Impressions share one helper and several plain log messages share another, so revenue
 * limits and currency are the same for both impression paths. The class keeps no state of its own,
 * and the constant at the end registers it under its platform name.
 */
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

// Goes with the revenue of impressions and finished audio ads. Other ad successes carry the
// currency of their own event.
constexpr const char* RevenueCurrency = "usd";

// Banners and audio ads may have no screen or origin to be named after.
std::string AdNameOf(const std::string& place) { return place.empty() ? "default" : ToSnakeCase(place); }

// Turns the SDK's generic analytics calls into Tallymetric events.
class TallymetricAnalyticsPlatform : public AnalyticsPlatformBase {
 public:
  AnalyticPlatform PlatformID() const override { return AnalyticPlatform::Tallymetric; }
  std::string UserId() const override { return UserUtils::UserId(); }
  // There is nothing to prepare, so completion is reported at once and the consent status is not
  // read.
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }

  void LogLevelEvent(int levelProgressIndex, Text levelId, Text levelSessionId, LevelStatus status,
                     std::optional<float> time, const std::optional<Params>&) override {
    // The adapter takes the status before the two ids, unlike this method. The extra parameters
    // are not passed on.
    TallymetricAdapter::SendLevelEvent(levelProgressIndex, status, levelId, levelSessionId, time);
  }
  void LogPurchaseEvent(const Brivanta::MarketingSDK::Core::IAP::IAPProductData& product,
                        const Brivanta::MarketingSDK::Core::IAP::ProductInfo& inStore, const std::string& receipt,
                        const std::string& gameScreen) override {
    // Sends two prices: the product's configured dollar price, and the store's price with its
    // currency code. The store's two values belong together and must come from the same product
    // information.
    MarketingSDK::Tallymetric().SendIAPEvent(product.name, inStore.id, Engine::EnumName(product.productType),
                                             product.iapKey.usdPrice, receipt, inStore.meta.currencyCode,
                                             inStore.meta.price, std::nullopt, gameScreen);
  }

  void LogBannerAdImpressionEvent(Text, Text, Text gameScreen, const AdInfo& info) override {
    // An empty screen name gives the ad name "default", while the screen itself is sent separately
    // without that substitute.
    SendImpression(AdNameOf(gameScreen), AdType::Banner, info, ToSnakeCase(gameScreen));
  }

  void LogAudioAdMissedOpportunityEvent(const AudioAd& ad, Text reason) override {
    // Origin and screen go out as received here, whereas the success event below converts them to
    // snake case.
    MarketingSDK::Tallymetric().SendAudioAdMissedOpportunityEvent(
        "audio_ad_missed", TallymetricData::AudioAdMissedOpportunityMessageData(ad.origin, ad.adType, ad.network,
                                                                                ad.placementId, ad.gameScreen, reason));
  }
  void LogAudioAdCompletedSuccess(const AudioAd& ad, const AudioAdInfo& info) override {
    // A negative estimated revenue is raised to 0, so -0.5 is sent as 0 and cannot lower a total.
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

 protected:
  void LogAdRequest(AdType type) override { SendLog(AdRequestEvent(type)); }
  void LogAd(AdType, AdStep, const AdSuccessEvent& ad) override {
    // An event without a Cpm is sent with 0. The type comes from the event, not from the unnamed
    // parameter.
    SendLog("ad_success", TallymetricData::AdSuccessMessageData(ad.AdEventName, ad.AdType, ad.AdName, ad.ScreenName,
                                                                ad.Cpm.value_or(0), ad.CpmCurrency, ad.Network,
                                                                ad.InstanceId, ad.InstanceName));
  }
  void LogAd(AdType, AdStep step, const AdErrorEvent& ad) override {
    // A missed opportunity is not reported as an ad error; the other steps are.
    if (step == AdStep::MissedOpportunity) return;
    MarketingSDK::Tallymetric().SendAdErrorEvent(
        "ad_error", TallymetricData::AdErrorMessageData(ad.AdEventName, ad.AdErrorCode, ad.AdType, ad.AdName,
                                                        ad.Network, ad.InstanceId, ad.InstanceName));
  }
  void LogAdImpression(AdType type, AdStep step, const AdSuccessEvent& ad, const AdInfo& info) override {
    // The impression step alone uses the revenue in info. Any other step becomes an ordinary
    // "ad_success" message, and info is dropped.
    if (step == AdStep::Impression)
      SendImpression(ad.AdName, type, info, ad.ScreenName);
    else
      LogAd(type, step, ad);
  }

 private:
  // The message may be absent: LogAdRequest passes a log type and nothing else.
  static void SendLog(const char* logType, const auto&... message) {
    MarketingSDK::Tallymetric().SendEvent(TallymetricData::LogData(logType, message...));
  }
  static void SendImpression(const std::string& adName, AdType type, const AdInfo& info, const std::string& screen) {
    // Revenue below 0 is sent as 0, for banners as well as for impressions from LogAdImpression.
    MarketingSDK::Tallymetric().SendAdImpressionEvent(adName, type, std::max(info.Revenue, 0.0), RevenueCurrency,
                                                      info.NetworkName, info.Placement, screen);
  }
};

// Constructing this constant registers the class, so it must stay even though nothing here refers
// to it.
const Engine::RegisterKind<AnalyticsPlatformBase, TallymetricAnalyticsPlatform> tallymetricModule("Tallymetric");

}  // namespace
