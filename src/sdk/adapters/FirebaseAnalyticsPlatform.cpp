/*
 * Sends analytics events to FirebaseClient, after FirebaseSDKController has started Firebase.
 * Named events reach the client through SendEvent. The ad methods choose between the base class's
 * form of an event and one made here for Firebase. Ad impressions get several events built from
 * one list of parameters, and consent is not checked for each event but handed to the controller.
 */
#include "engine/data/Record.h"
#include "sdk/adapters/FirebaseClient.h"
#include "sdk/adapters/FirebaseSDKController.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/analytics/EventServicePlatform.h"
#include "sdk/core/iap/IAPManager.h"

namespace {

class FirebaseAnalyticsPlatform : public EventServicePlatform {
 public:
  FirebaseAnalyticsPlatform() : EventServicePlatform("Firebase") {}

  AnalyticPlatform PlatformID() const override { return AnalyticPlatform::Firebase; }
  // This is the installation id of Firebase, not the id given to SetUserId.
  std::string UserId() const override { return FirebaseSDKController::InstallationsId(); }

  void Initialize(const UnifiedConsentStatus& consentStatus) override {
    SDKLog::Info("Firebase, analytics starting SDK initialize.");
    // The consent is captured by value, as this may run after Initialize has returned.
    const auto ready = [this, consentStatus] {
      DataSharableChanged(consentStatus);  // Firebase may have started before the player was asked
      // Comes before InitializeFinished, so the cohort is set by the time the platform reports
      // itself ready.
      SetUserProperty("ABTestCohort", Settings().SDKConfigs.ABTestCohort);
      InitializeFinished();
      SDKLog::Info("Firebase, analytics initialized.", "Initialize");
    };
    FirebaseSDKController::Initialize(consentStatus.dataSharable, Settings(), {this, ready});
  }
  void DataSharableChanged(const UnifiedConsentStatus& consentStatus) override {
    FirebaseSDKController::SetDataSharable(consentStatus.dataSharable);
  }
  void SetUserId(const std::string& userId) override { FirebaseClient::Current().SetUserId(userId); }
  void SetUserProperty(const std::string& name, const std::string& value) override {
    FirebaseClient::Current().SetUserProperty(name, value);
  }

  void LogGenericEventWithValue(const std::string& key, float value, const Params& params) override {
    // The client's LogEvent has no argument for a value, so it travels as one more parameter. The
    // copy leaves the caller's list unchanged.
    Params all = params;
    all.emplace_back("value", value);
    SendEvent(key, all);
    SDKLog::Info(Engine::Format("Firebase, valued log event with key '{0}' : value '{1}' sent.", key, value));
  }

  void LogPurchaseEvent(const Brivanta::MarketingSDK::Core::IAP::IAPProductData& product,
                        const Brivanta::MarketingSDK::Core::IAP::ProductInfo& inStore, const std::string&,
                        const std::string&) override {
    const bool isSubscription = product.productType == Brivanta::MarketingSDK::Core::IAP::ProductType::Subscription;
    // The id, price and currency come from the store's data, and only the type from the configured
    // product. The quantity is fixed, so each call stands for one bought item.
    LogGenericEventWithParams("in_app_purchase_custom", {{"product_id", inStore.id},
                                                         {"value", inStore.meta.price},
                                                         {"currency", inStore.meta.currencyCode},
                                                         {"quantity", 1},
                                                         {"subscription", isSubscription}});
  }

  // A banner impression takes the same path as the impressions of other ads. The three texts are
  // not used, as the event is built from the ad info alone.
  void LogBannerAdImpressionEvent(Text, Text, Text, const AdInfo& info) override { LogAdImpressionEvent(info); }

 protected:
  void SendEvent(const std::string& name, const Params& params) override {
    FirebaseClient::Current().LogEvent(name, params);
  }

  using EventServicePlatform::LogAd;
  void LogAd(AdType type, AdStep step, const AdSuccessEvent& ad) override {
    // A clicked interstitial is sent under its bare event name, without parameters. Other types
    // and steps get the base class's form.
    if (type == AdType::Interstitial && step == AdStep::Clicked)
      LogGenericEvent(ad.AdEventName);
    else
      EventServicePlatform::LogAd(type, step, ad);
  }
  // Of the texts only the origin is sent; the ad type shows in the key alone.
  void LogMissedAd(AdType type, Text, Text, Text origin) override {
    LogGenericEventWithParams(type == AdType::Rewarded ? RewardedMissedOpportunityKey : AppOpenAdMissedOpportunityKey,
                              {{"AdOrigin", origin}});
  }
  void LogAdImpression(AdType, AdStep step, const AdSuccessEvent&, const AdInfo& info) override {
    // An impression gives the six events, any other step that arrives here the single
    // "ad_impression_success".
    step == AdStep::Impression ? LogAdImpressionEvent(info) : LogAdImpressionEventForSuccess(info);
  }

 private:
  // The reports of the service are built on these six events.
  void LogAdImpressionEvent(const AdInfo& info) {
    const Params params = ImpressionParams(info);
    // The names differ but the parameters do not: an impression with a revenue of 0.02 gives six
    // events, each with the value 0.02. Adding up the value across the names would count the
    // revenue six times.
    for (const char* name : {"ad_impression", "ad_impression_custom", "ad_impression_custom_1",
                             "ad_impression_custom_2", "ad_impression_custom_3", "ad_impression_custom_4"})
      LogGenericEventWithParams(name, params);
  }
  void LogAdImpressionEventForSuccess(const AdInfo& info) {
    LogGenericEventWithParams("ad_impression_success", ImpressionParams(info));
  }
  // Shared by both kinds of impression event, so their parameters stay alike. The currency is
  // fixed, so Revenue has to be in US dollars.
  static Params ImpressionParams(const AdInfo& info) {
    return {{"ad_platform", info.AdPlatform},    {"ad_source", info.NetworkName}, {"ad_unit_name", info.AdUnitId},
            {"ad_format", info.AdFormat},        {"value", info.Revenue},         {"currency", "USD"},
            {"precision", info.RevenuePrecision}};
  }
};

const Engine::RegisterKind<AnalyticsPlatformBase, FirebaseAnalyticsPlatform> firebaseAnalytics("Firebase");

}  // namespace
